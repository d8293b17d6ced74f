#include "shell/axes.h"
#include "platform/files/records.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include "shell/window.h"
#include <algorithm>
#include <cmath>

static constexpr int ink = 9, grid = 7, fineGrid = 24, decadeGrid = 65, note = 12, tick = 8;

static void line(int colour, int x1, int y1, int x2, int y2) {
    ui::setColour(colour);
    ui::moveTo(x1, y1);
    ui::lineTo(x2, y2);
}

static void write(int x, int y, const std::string &text, int colour = ink) { COLTEXTG(colour, x, y, text); }

static void writeSmall(int x, int y, const std::string &text, int colour = ink) {
    ui::setFont(font::small);
    write(x, y, text, colour);
    ui::setFont(font::text);
}

static std::string two(int number) { return formatted("(I2)", number); }

/// Pixels from the start of a decade to its minor line j.
static int minor(int pixelsPerDecade, int j) { return int(float(pixelsPerDecade) * std::log10(float(j))); }

void ZRN2_GRDATA61(const GRAPH_AXES &g) {
    ui::Batch together;
    const Axis &a = g.x;
    int e = int(std::lround(a.lowest)), x = g.gx0;
    auto exponent = [&](int number, int at) { // a minus sign over the 0 would not be seen
        writeSmall(number < 0 ? at + 4 : at, g.gy0 + 1, two(number));
    };
    write(x - 7, g.gy0 + 10, "10");
    exponent(e, x + 5);
    for (int k = 1; k <= a.decades; ++k) {
        x += a.pixelsPerDecade;
        bool last = k == a.decades; // its label moves in, away from the frame
        if (!last) {
            line(ink, x, g.gy0, x, g.gy0 - tick);
            line(grid, x, g.gy0 - tick, x, g.gytop);
        }
        write(x - (last ? 12 : 7), g.gy0 + 10, "10");
        exponent(e + k, last ? x : x + 5);
    }
    for (int k = 0; k < a.decades; ++k) {
        int from = g.gx0 + k * a.pixelsPerDecade;
        if (k > 0) line(decadeGrid, from, g.gy0 - tick, from, g.gytop);
        for (int j = 2; j <= 9; ++j) {
            int at = from + minor(a.pixelsPerDecade, j);
            line(grid, at, g.gy0, at, g.gytop);
            if (j == 2 || j == 5) writeSmall(at - 3, g.gy0 + 2, std::to_string(j));
        }
    }
    write(g.gx1 - 100, g.gy0 + 20, a.title);
}

/// Label of a linear axis.
static std::string labelOf(double value, double step) {
    if (step < 0.099) return formatted("(F4.2)", value);
    if (step != std::floor(step)) return value < 9.95 ? formatted("(F3.1)", value) : formatted("(F4.1)", value);
    return std::to_string(std::lround(value));
}

void ZRN2_GRDATA6(const GRAPH_AXES &g) {
    ui::Batch together;
    const Axis &a = g.x;
    write(g.gx0 + 2, g.gy0 + 2, "0");
    for (int i = 1; i <= a.ticks; ++i) {
        double value = i * a.step;
        int x = g.gx0 + int(std::ceil(value / a.valuePerPixel));
        write(x - (a.step >= 1 && value < 10 ? 5 : 9), g.gy0 + 2, labelOf(value, a.step));
        line(ink, x, g.gy0, x, g.gy0 - tick);
        line(grid, x, g.gy0 - tick, x, g.gytop);
    }
    write(g.gx1 - 130, g.gy0 + 20, a.title);
    if (a.power > 0) {
        write(g.gx1 - 44, g.gy0 + 20, "(*10 )", note);
        writeSmall(g.gx1 - 4, g.gy0 + 16, formatted("(I1)", a.power), note);
    } else if (a.power < 0) {
        write(g.gx1 - 54, g.gy0 + 20, "(*10  )", note);
        writeSmall(g.gx1 - 14, g.gy0 + 16, two(a.power), note);
    }
}

void ZRN2_GRDATA71(const GRAPH_AXES &g) {
    ui::Batch together;
    const Axis &a = g.y;
    int e = int(std::lround(a.lowest)), y = g.gy0;
    auto exponent = [&](int number, int at) {
        if (number <= -10)
            writeSmall(g.gx0 - 25, at, formatted("(I3)", number));
        else
            writeSmall(g.gx0 - 22, at, two(number));
    };
    write(g.gx0 - 37, y - 10, "10");
    exponent(e, y - 20);
    for (int i = 1; i <= a.decades && (y -= a.pixelsPerDecade) >= g.gytop; ++i) {
        line(ink, g.gx0, y, g.gx0 + tick, y);
        line(grid, g.gx0 + tick, y, g.gx1, y);
        write(g.gx0 - 37, y - 8, "10");
        exponent(e + i, y - 18);
    }
    if (a.decades > a.finest) return;
    for (int i = 0; i < a.decades; ++i) {
        int from = g.gy0 - i * a.pixelsPerDecade;
        if (i > 0) line(decadeGrid, g.gx0 + tick, from, g.gx1, from);
        for (int j = 2; j <= 9; ++j) {
            int at = from - minor(a.pixelsPerDecade, j);
            if (at < g.gytop) break;
            line(grid, g.gx0 + 1, at, g.gx1, at);
            if (j == 5 || (j == 2 && a.decades < 6)) write(g.gx0 - 15, at - 8, std::to_string(j));
        }
    }
}

void ZRN2_GRDATA7(const GRAPH_AXES &g) {
    ui::Batch together;
    const Axis &a = g.y;
    write(g.gx0 - 15, g.gy0 - 10, std::to_string(a.from));
    auto heightOf = [&](double value) { return g.gy0 - int(std::ceil(value / a.valuePerPixel)); };
    const int highest = g.gytop - (a.power == 0 ? 7 : 0); // the power stands above
    for (int i = 1; i <= a.ticks; ++i) {
        double value = a.from + i * a.step;
        int y = heightOf(i * a.step);
        write(g.gx0 - (a.step < 0.099 ? 45
                       : a.step < 1   ? 35
                       : value < 10   ? 15
                                      : 32),
              std::max(y - 7, highest), labelOf(value, a.step));
        for (int part = 1; part < a.parts; ++part) {
            int between = heightOf((i - double(part) / a.parts) * a.step);
            line(fineGrid, g.gx0 + 1, between, g.gx1 - 1, between);
        }
        line(ink, g.gx0, y, g.gx0 + tick, y);
        line(grid, g.gx0 + tick, y, g.gx1, y);
    }
    if (a.power == 0) return;
    bool wide = std::abs(a.power) > 9;
    write(g.gxframe + 3, g.gytop - 18, wide ? "(*10  )" : "(*10 )", note);
    writeSmall(g.gxframe + 40, g.gytop - 25, wide ? formatted("(I3)", a.power) : two(a.power), note);
}
