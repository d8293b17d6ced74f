// One layer of the main detector on the screen: as a map, or as a relief.
#pragma once
#include "labs/phantom/screen/dose_relief.h"
#include <deque>

struct DosePlane : DoseLayer {
    /// `outer` is the whole area of pictures and results.
    DosePlane(Regions::Plane plane, const MainDetector &detector, const Corners &outer)
        : DoseLayer{detector, plane}
        , map(*this, outer)
        , relief(map) {}
    DosePlane(const DosePlane &) = delete; // its pictures refer to it

    DoseMap map;
    DoseRelief relief;
    bool inSpace = false; // the relief is shown

    /// Colour of every cell, i running fastest; without any the layer has no data.
    void draw(const std::vector<int> &colours, const DosePalette &palette) const;
    /// The pixel of a place in the layer, on the map or on the ground of the relief.
    ui::Point at(double x, double y) const { return inSpace ? relief.at(x, y) : map.at(x, y); }
    int top() const { return inSpace ? relief.top() - 30 : map.frame().y1; } // what stands above the picture ends here
};
using DosePlanes = std::deque<DosePlane>; // of YX and YZ; none without a main detector
