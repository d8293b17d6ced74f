// Energy in many cells of the main detector together, summed history by history: one history leaves energy in many
// cells, so that their own errors do not tell the error of their sum.
#pragma once
#include "labs/phantom/zones/regions.h"
#include "labs/phantom/results/repeating_tally.h"

class CellSums {
public:
    CellSums() = default;
    CellSums(const MainDetector &detector, const Regions &regions);

    /// What a history has left in a cell.
    void add(std::size_t cell, double energy);
    void keep() { sums.keep(); }

    /// Places in `sums`, MeV; all count from 0.
    std::size_t layer(int IZ) const { return std::size_t(IZ); }
    std::size_t centre(int IZ) const { return layers + std::size_t(IZ); } // the central cells, three by three
    std::size_t region(std::size_t k) const { return regionPlaces[k]; }
    std::size_t regionLayer(std::size_t k, int layer) const { return regionPlaces[k] + 1 + std::size_t(layer); }
    RepeatingTally sums{0};

private:
    struct Part { // of a region, in one cell of its plane
        const Region *region;
        std::size_t place;
        double share;
    };
    bool YX = true;
    std::size_t NX = 0, NXY = 0, layers = 0;
    std::array<std::size_t, 2> centreX{}, centreY{}; // first and last
    std::vector<std::size_t> regionPlaces;
    std::vector<std::vector<Part>> parts; // by the cells of the regions' plane
};
