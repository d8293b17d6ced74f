// Axes of the result graphs, with ticks, labels and grid. The graph that is drawn chooses ranges and steps.
#pragma once
#include <string>

struct Axis {
    std::string title = ""; // the vertical axis has none here: the graph writes it
    // logarithmic
    int decades = 0, pixelsPerDecade = 0;
    double lowest = 0; // exponent of the lower end
    int finest = 10;   // more decades have no lines between them (vertical axis)
    // linear
    int ticks = 0;
    double step = 0;          // value from tick to tick
    int from = 0;             // value at the lower end; the horizontal axis begins at 0
    int parts = 1;            // of a step, parted by lines of their own (vertical axis)
    double valuePerPixel = 0; // world units
    int power = 0;            // labels are to be read times 10 to this power
};

struct GRAPH_AXES {
    int gx0, gy0, gx1, gytop; // plot area: left, bottom, right, top
    int gxframe;              // left edge of the frame around the graph
    Axis x, y;
};

void ZRN2_GRDATA61(const GRAPH_AXES &graph); // logarithmic horizontal axis
void ZRN2_GRDATA6(const GRAPH_AXES &graph);  // linear horizontal axis
void ZRN2_GRDATA71(const GRAPH_AXES &graph); // logarithmic vertical axis
void ZRN2_GRDATA7(const GRAPH_AXES &graph);  // linear vertical axis
