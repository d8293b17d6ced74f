#include "labs/phantom/results/cell_sums.h"

CellSums::CellSums(const MainDetector &d, const Regions &regions)
    : YX(regions.plane == Regions::YX)
    , NX(std::size_t(d.NX_DET))
    , NXY(NX * std::size_t(d.NY_DET))
    , layers(std::size_t(d.NLAY_Z)) {
    auto around = [](int n) { return std::array{std::size_t(std::max(n / 2 - 1, 0)), std::size_t(n / 2 + 1)}; };
    centreX = around(d.NX_DET), centreY = around(d.NY_DET);
    std::size_t place = 2 * layers;
    if (!regions.list.empty()) parts.resize(YX ? NXY : std::size_t(d.NY_DET) * layers);
    for (const Region &region : regions.list) {
        regionPlaces.push_back(place);
        for (const Region::Cell &cell : region.cells) {
            const auto column = std::size_t(cell.index - 1), row = std::size_t(cell.Y - 1);
            parts[YX ? column + NX * row : row + std::size_t(d.NY_DET) * column].push_back(
                {&region, place, cell.share});
        }
        place += 1 + region.depth.size();
    }
    sums = RepeatingTally(place);
}

void CellSums::add(std::size_t cell, double energy) {
    const std::size_t IZ = cell / NXY, inLayer = cell % NXY, IX = inLayer % NX, IY = inLayer / NX;
    sums.add(layer(int(IZ)), energy);
    if (IX >= centreX[0] && IX <= centreX[1] && IY >= centreY[0] && IY <= centreY[1]) sums.add(centre(int(IZ)), energy);
    if (parts.empty()) return;
    for (const Part &part : parts[YX ? inLayer : cell / NX]) {
        const std::size_t layer = (YX ? IZ : IX) + 1 - std::size_t(part.region->first);
        if (layer >= part.region->depth.size()) continue; // before it, too
        const double inside = energy * part.share * part.region->depth[layer];
        sums.add(part.place, inside), sums.add(part.place + 1 + layer, inside);
    }
}
