// Places of interest in the main detector: a figure in one plane, the same over a range of layers or columns.
#pragma once
#include "labs/phantom/zones/detector.h"
#include "sources/checked_records.h"

struct Region {
    static constexpr int NT_MAX = 100;

    int NTYPE2_AREA = 1;             // 1 circle, 2 polygon
    double start = 0, end = 0;       // along Z (plane YX) or X (plane YZ), mm
    double centre = 0, Y = 0, R = 0; // of a circle, mm: X (YX) or Z (YZ), and Y
    std::vector<double> XZ, YB;      // points of the border, mm: X or Z, and Y

    // What follows for the grid of the detector. Cells count by the share of them that lies in the region.
    int first = 1, layers = 0; // layers along Z (YX) or columns along X (YZ)
    std::vector<double> depth; // share of the thickness of each, less than 1 at the ends
    struct Cell {
        int index, Y; // column of X (YX) or layer of Z (YZ), and Y
        double share; // of its area
    };
    std::vector<Cell> cells; // that the figure meets, the same in every layer
    double area() const;     // of the figure, in cells
    double volume() const;   // of the region, in cells

    struct Point {
        double x, y;
    };
    /// What of the figure lies between 0 and these, mm: the rest is cut off.
    std::vector<Point> inside(double width, double height) const;
};

struct Regions {
    static constexpr int NAREA_MAX = 10;
    enum Plane { YX = 1, YZ = 2 };

    int plane = YX; // of all regions
    std::vector<Region> list;

    /// The records of the regions (PHANTOM_AREA).
    void read(CheckedRecords &in, const MainDetector &detector);
    /// Finds layers and cells of a region: also after its figure or the grid has changed. False when the region lies
    /// outside the detector.
    bool settle(Region &region, const MainDetector &detector) const;
};
