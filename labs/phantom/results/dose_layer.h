// One layer of the main detector. YX is a layer along Z with X across, YZ a column of X with Z across; Y is up in both.
#pragma once
#include "labs/phantom/zones/regions.h"

struct DoseLayer {
    const MainDetector &detector;
    const Regions::Plane plane;
    int layer = 1;

    // Its cells, from 1: i across, j up. Lengths in mm.
    bool YX() const { return plane == Regions::YX; }
    int across() const { return YX() ? detector.NX_DET : detector.NLAY_Z; }
    int up() const { return detector.NY_DET; }
    int layers() const { return YX() ? detector.NLAY_Z : detector.NX_DET; }
    double width() const { return YX() ? 20 * detector.X_DET : 10 * detector.Z_DET; }
    double height() const { return 20 * detector.Y_DET; }
    double depth() const { return 10 * (YX() ? detector.DZ_DET() : detector.DX_DET()); } // of a layer
    std::array<int, 3> cell(int i, int j) const { return YX() ? std::array{i, j, layer} : std::array{layer, j, i}; }
};
