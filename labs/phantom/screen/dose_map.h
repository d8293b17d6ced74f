// The flat picture of a layer: its cells in colours, within axes.
#pragma once
#include "labs/phantom/screen/dose_axis.h"
#include "labs/phantom/screen/dose_colours.h"
#include "labs/phantom/results/dose_layer.h"
#include "platform/graphics.h"
#include "shell/track_frame.h"

class DoseMap {
public:
    /// `outer` is the whole area of pictures and results.
    DoseMap(const DoseLayer &layer, const Corners &outer);

    const DoseLayer &layer;
    const Corners outer;
    const DoseAxis axisX, axisY;
    const int x0, y0;      // the corner of the layer
    double scaleX, scaleY; // pixels a mm

    /// The pixel of a place in the layer, and the cell of a pixel; {0, 0} outside it.
    ui::Point at(double x, double y) const;
    std::array<int, 2> cellAt(int x, int y) const;
    /// Size of a pixel, mm; and of the layer's image, pixels.
    double pixelX() const { return 1 / scaleX; }
    double pixelY() const { return 1 / scaleY; }
    int imageX() const { return int(scaleX * layer.width()); }
    int imageY() const { return int(scaleY * layer.height()); }
    Corners image() const { return {x0, y0 - imageY(), x0 + imageX(), y0}; }
    Corners frame() const; // as far as the axes reach

    void drawFrame() const;
    /// Colour of every cell, i running fastest.
    void fill(const std::vector<int> &colours, const DosePalette &palette) const;
    void drawGrid() const; // over the cells
};
