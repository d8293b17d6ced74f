// A whole result graph: frame, titles, axes that follow the data, and the curve with its errors.
#pragma once
#include "shell/axes.h"
#include "shell/track_frame.h"
#include <span>
#include <vector>

enum class Scale { linear, logarithmic };

/// Ticks of a linear axis, by the largest value on it: widened by `margin` and written as 1 .. 10 times a power of 10.
struct ScaleRow {
    double below, step;
    int ticks;
};
struct ScaleTable {
    double margin;
    std::span<const ScaleRow> rows; // the last one also serves what lies above it
    bool widened = true;            // the largest value by the margin, before its row is sought; else only the axis
    bool tenths = false;            // written as 0.1 .. 1 times a power of 10
};
extern const ScaleTable graphX, graphY; // of the labs that run from a task file

/// An axis with its ends. They are counted in its own units: powers of ten, or 10^power.
struct AxisRange {
    Axis axis{};
    Scale scale = Scale::linear;
    double from = 0, to = 1;

    bool holds(double value) const { return scale == Scale::linear || value > 0; }
    double at(double value) const; // in those units; what the axis doesn't hold lies at its lower end
};
AxisRange linearRange(double largest, int pixels, const ScaleTable &table);
/// Whole decades from the smallest positive value to the largest one.
AxisRange decades(std::span<const double> values, int pixels);

struct Curve {
    std::vector<double> x{}, y{}, error{};
    bool bins = false; // x holds their bounds, one more than there are values; else a mark stands at each point
    int colour = 155, errorColour = 12;
    int mark = 2; // pixels from its middle to its edge
};
/// Draws the curve into the rectangle that the axes span.
void drawCurve(const Corners &area, const Curve &curve, const AxisRange &x, const AxisRange &y);

struct GraphFrame {
    Corners outer, area; // what the graph covers, and what its axes span
};
struct GraphTitles {
    std::string x, y, title, note = "";
    int noteAt = 750; // pixels from the left end of the axes
};
void clearGraph(const GraphFrame &frame, const GraphTitles &titles);
/// Without a positive value there is nothing to measure an axis by: then only frame and titles are drawn.
void drawGraph(const GraphFrame &frame, const GraphTitles &titles, std::span<const Curve> curves, Scale x, Scale y);
inline void drawGraph(const GraphFrame &frame, const GraphTitles &titles, const Curve &curve, Scale x, Scale y) {
    drawGraph(frame, titles, {&curve, 1}, x, y);
}
