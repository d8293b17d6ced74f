#include "labs/phantom/results/shown_doses.h"

std::optional<std::size_t> shownLayerOf(const Regions &regions, const Region &region, const DoseLayer &layer) {
    int J = layer.layer - region.first;
    if (regions.plane != layer.plane || J < 0 || J >= region.layers) return {};
    return std::size_t(J);
}
