#include "labs/bf/results.h"
#include "labs/bf/state.h"
#include "labs/shared/panels.h"
#include "shell/texts.h"
#include <algorithm>
#include <cmath>

// ---- the table
namespace {

/// Text cells of the table, as large as its panel allows.
struct Cells {
    Corners area;
    int width, height;

    explicit Cells(const Corners &panel)
        : area{panel.x1 + 50, panel.y1 + 60, panel.x2 - 40, panel.y2 - 55}
        , width(std::clamp((area.x2 - area.x1) / 73, 5, 10))
        , height(std::clamp((area.y2 - area.y1) / 26, 14, 22)) {
        ui::setFont("t'Courier New Cyr'h" + std::to_string(std::min(height, 18)) + "w" + std::to_string(width));
    }
    void write(int colour, int row, int column, const std::string &text) const {
        COLTEXTG(colour, area.x1 + column * width, area.y1 + row * height + 3, text);
    }
};

} // namespace

static void table(const Bf &lab) {
    constexpr int first = 3; // column of the heading; a row begins two columns before it
    const bool medium = lab.task.NTGEOM == BfTask::semiInfinite;
    Cells cells(lab.panel);
    ui::setColour(8);
    ui::rectangle(false, cells.area.x1, cells.area.y1, cells.area.x2, cells.area.y2);
    cells.write(0, 0, first, "N    MFP      Bn     +- wBn      Be      +- wBe      Bd      +- wBd");
    cells.write(0, 1, first - 1, std::string(70, '-'));

    const int marks = medium ? 2 : 2 + int(lab.KSL);
    if (lab.running < lab.KSL) cells.write(8, marks, first + 24, "%                   %                   %");
    int row = medium ? 3 : 2;
    for (std::size_t k = 0; k < lab.KSL; ++k, ++row) {
        const BfResult &result = lab.results[k];
        const bool final = k < lab.running; // with absolute errors, the others with those that are still to shrink
        const int colour = final ? 0 : 9;
        cells.write(colour, row, first - 1, formatted("(I2)", k + 1));
        cells.write(colour, row, first + 3, formatted("(F5.2)", result.depth.DSP));
        constexpr struct {
            Quantity quantity;
            int factor, error; // columns
        } columns[] = {{byNumber, 11, 21}, {byEnergy, 30, 41}, {byDose, 50, 61}};
        for (auto [quantity, factor, error] : columns) {
            const Estimate &B = result.B[std::size_t(quantity)];
            double r = result.error(quantity);
            cells.write(colour, row, first + factor, formatted("(E8.3)", B.value));
            cells.write(colour, row, first + error,
                        final     ? formatted("(E7.2)", B.error)
                        : r < 100 ? formatted("(F6.2)", r)
                                  : formatted("(F6.1)", 100.));
        }
    }
}

// ---- the graph
AxisRange depthAxis(double T, int pixels) {
    int c = int(std::ceil(T - 1e-9));
    if (c % 2 == 1 && c >= 11 && c <= 79) ++c, ++T;
    c = std::min(c, 80);
    static constexpr struct {
        int to;
        double step;
    } rows[] = {{1, 0.1}, {2, 0.2}, {5, 0.5}, {10, 1}, {15, 1.5}, {20, 2}, {25, 2.5},
                {35, 3},  {40, 4},  {50, 5},  {60, 6}, {70, 7},   {80, 8}};
    const auto *row = rows;
    while (c > row->to) ++row;
    AxisRange x;
    x.to = 1.025 * T;
    x.axis.step = row->step, x.axis.ticks = int(c / row->step + 1e-9);
    x.axis.valuePerPixel = x.to / pixels;
    while (x.axis.ticks * x.axis.step > x.to) --x.axis.ticks;
    x.axis.title = "Z, ДСП";
    return x;
}

AxisRange factorAxis(double largest, int pixels) {
    if (largest > 100) return decades(std::array{1., largest}, pixels);
    static constexpr struct {
        int M, from, to; // M: the largest factor and a tenth, rounded up
        double step;
        int parts;
    } rows[] = {{2, 1, 2, 0.2, 2}, {3, 1, 3, 0.5, 5},  {4, 1, 4, 0.5, 5},  {5, 1, 5, 1, 5},    {6, 1, 6, 1, 5},
                {7, 1, 7, 1, 5},   {8, 1, 8, 1, 5},    {9, 1, 9, 1, 5},    {10, 1, 10, 1, 5},  {12, 0, 12, 2, 2},
                {14, 0, 14, 2, 2}, {16, 0, 16, 2, 2},  {20, 0, 20, 4, 4},  {25, 0, 25, 5, 5},  {30, 0, 30, 5, 5},
                {40, 0, 40, 5, 5}, {50, 0, 50, 10, 5}, {60, 0, 60, 10, 5}, {80, 0, 80, 10, 5}, {100, 0, 100, 20, 4}};
    int M = std::min(100, int(std::ceil(1.1 * largest - 1e-9)));
    const auto *row = rows;
    while (M > row->M) ++row;
    AxisRange y;
    y.from = row->from, y.to = row->to;
    y.axis.from = row->from, y.axis.step = row->step, y.axis.parts = row->parts;
    y.axis.ticks = int((y.to - y.from) / row->step + 0.5);
    y.axis.valuePerPixel = (y.to - y.from) / pixels;
    return y;
}

std::array<Curve, 3> factorCurves(std::span<const BfResult> results) {
    std::array<Curve, 3> curves;
    for (Quantity quantity : {byNumber, byEnergy, byDose}) {
        Curve &curve = curves[std::size_t(quantity)];
        for (const BfResult &result : results) {
            curve.x.push_back(result.depth.DSP);
            curve.y.push_back(result.B[std::size_t(quantity)].value);
        }
    }
    return curves;
}

static void graph(const Bf &lab) {
    static constexpr struct {
        Quantity quantity;
        int x, colour;
        const char *name;
    } curves[] = {{byNumber, 75, 2, "-Bn"}, {byEnergy, 135, 9, "-Be"}, {byDose, 195, 12, "-Bd"}};
    const Corners &panel = lab.panel, area = {panel.x1 + 45, panel.y1 + 25, panel.x2 - 20, panel.y2 - 35};
    double largest = 0;
    for (const BfResult &result : lab.shown())
        for (const Estimate &B : result.B) largest = std::max(largest, B.value);
    const AxisRange x = depthAxis(lab.task.DSP_SUM(), area.x2 - area.x1), y = factorAxis(largest, area.y2 - area.y1);

    ui::setFont(font::text);
    ui::setColour(9);
    ui::rectangle(false, area.x1, area.y1, area.x2, area.y2);
    GRAPH_AXES axes{area.x1, area.y2, area.x2, area.y1, panel.x1, x.axis, y.axis};
    ZRN2_GRDATA6(axes);
    y.scale == Scale::logarithmic ? ZRN2_GRDATA71(axes) : ZRN2_GRDATA7(axes);
    COLTEXTG(9, area.x1 - 35, area.y1 + 25, "B");
    std::array<Curve, 3> factors = factorCurves(lab.shown());
    for (auto [quantity, at, colour, name] : curves) {
        ui::setColour(colour);
        ui::rectangle(true, panel.x1 + at, panel.y1 + 7, panel.x1 + at + 10, panel.y1 + 17);
        COLTEXTG(0, panel.x1 + at + 12, panel.y1 + 4, name);
        Curve &curve = factors[std::size_t(quantity)];
        curve.colour = colour, curve.mark = 3;
        drawCurve(area, curve, x, y);
    }
    if (lab.task.NTGEOM == BfTask::barrier) // without a barrier nothing builds up
        drawCurve(area, {.x = {0}, .y = {1}, .colour = 12, .mark = 4}, x, y);
}

void FN_GEOMR(const Bf &lab) {
    ui::Batch together;
    clearPaper(lab.panel);
    lab.picture ? graph(lab) : table(lab);
    ui::setFont(font::text);
}
