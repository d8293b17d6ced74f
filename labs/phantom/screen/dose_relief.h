// The relief of a layer: every cell lifted by its dose, over the layer seen from above and aside.
#pragma once
#include "labs/phantom/screen/dose_map.h"

class DoseRelief {
public:
    /// Thin detectors are as wide as on the map.
    explicit DoseRelief(const DoseMap &map);

    int alfa, beta;         // from where it is seen, degrees
    bool columns3D = false; // N3D_PL: it stands on columns
    void fit();             // after another view

    /// The pixel of a place in the layer, so many pixels above the ground.
    ui::Point at(double x, double y, int up = 0) const;
    int top() const { return at(map.layer.width(), map.layer.height(), rise).y; }

    void drawFrame() const;
    void fill(const std::vector<int> &colours, const DosePalette &palette) const;

    static constexpr int doseAxisLength = 255; // pixels, when the dose axis is seen from the side
    static constexpr int above = 180, below = 100;

    const DoseMap &map;
    // What follows from the view.
    int x0 = 0, ground = 0, rise = 0; // pixels: the corner, and how high the largest dose stands
    double scale = 1, cosA = 1, sinA = 0, cosB = 0;

private:
    void drawGroundGrid() const;
    void drawDoseGrid() const;
    void drawEdges() const;
};
