/*
 * Fits one detector layer into a screen area and draws it as a flat colour map with labelled axes,
 * or hands it to the relief when inSpace is set. The constructor rounds an axis for both
 * directions and derives the scales; flat(), cellAt() and map() then convert between mm, cells and
 * pixels from the corner x0, y0, with screen y falling as Y rises. draw() paints frame, cells and
 * grid in this order, because the grid must lie over the cells.
 */
#include "labs/phantom/dose_plane.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <cmath>

static constexpr int ink = 0, names = 9, gridColour = 7, edge = 12;

// Brings mm to a mantissa above 1 and up to 10 and looks it up: 150 mm in YX is 1.5, which takes
// the row up to 1.6, so 8 steps of 0.2 and an axis of 160 mm. At 180 mm the planes differ: YX ends
// at 180, while the open row of YZ passes it on to 10 steps, 200 mm. mm must be greater than 0, or
// the first loop would not end.
DoseAxis doseAxis(double mm, Regions::Plane plane) {
    struct Row {
        double upTo, step;
        int ticks;
        bool open = false; // an axis of just this length belongs to the next row
    };
    static constexpr Row YX[] = {{1.2, 0.2, 6},  {1.4, 0.2, 7}, {1.6, 0.2, 8}, {1.8, 0.2, 9},
                                 {2.0, 0.2, 10}, {2.1, 0.3, 7}, {2.4, 0.3, 8}, {2.5, 0.3, 9, true}};
    static constexpr Row YZ[] = {{1.2, 0.2, 6},        {1.4, 0.2, 7},       {1.6, 0.2, 8, true}, {1.8, 0.2, 9, true},
                                 {2.0, 0.2, 10, true}, {2.2, 0.3, 7, true}, {2.4, 0.3, 8, true}, {2.5, 0.3, 9, true}};
    constexpr double near = 1e-6; // rounding decides nothing
    DoseAxis axis;
    double C = mm;
    // The range leaves out 1 and includes 10: 1 mm becomes 10 at power -1, that is 10 steps of 0.1
    // mm.
    for (; C <= 1 + near; C *= 10) --axis.power;
    for (; C > 10 * (1 + near); C /= 10) ++axis.power;
    for (const Row &row : std::span<const Row>(plane == Regions::YX ? YX : YZ))
        if (row.open ? C < row.upTo * (1 - near) : C <= row.upTo * (1 + near)) {
            axis.step = row.step, axis.ticks = row.ticks;
            return axis;
        }
    // Beyond the table the axis is C rounded to a whole number, in halves up to 5: 3.4 gives 6
    // steps of 0.5, an axis that ends at 3.
    int I = int(std::lround(C));
    axis.step = I <= 5 ? 0.5 : 1, axis.ticks = I <= 5 ? 2 * I : I;
    return axis;
}

DosePlane::DosePlane(Regions::Plane plane, const MainDetector &detector, const Corners &outer)
    : plane(plane)
    , alfa(plane == Regions::YX ? 45 : 30)
    , beta(75)
    , detector(detector)
    , outer(outer)
    , axisX(doseAxis(width(), plane))
    , axisY(doseAxis(height(), plane))
    , x0(outer.x1 + 300)
    , y0(outer.y2 - 50) {
    constexpr int visible = 40; // pixels that a thin detector has at least
    const int room = std::min(outer.x2 - outer.x1 - 320, outer.y2 - outer.y1 - 200);
    const double endX = std::max(axisX.length(), width()), endY = std::max(axisY.length(), height());
    // One scale for both directions keeps the proportions; the tiny factor stops int() from
    // cutting an exact 600 pixels to 599.
    const double scale = room / std::max(endX, endY) * (1 + 1e-12);
    // A thin side is stretched to 40 pixels and leaves the common scale: 10 mm at 1.5 pixels a mm
    // would be 15 pixels, so it gets 4 a mm.
    scaleX = std::max(scale, visible / endX), scaleY = std::max(scale, visible / endY);
    fit();
}

ui::Point DosePlane::flat(double x, double y) const {
    return {x0 + int(std::lround(x * scaleX)), y0 - int(std::lround(y * scaleY))};
}

// Inverse of map(), so both must divide alike. The border pixels belong to the frame and give {0,
// 0}; with 100 pixels for 30 cells, pixel 50 gives 15 by integer division, which is cell 16
// counted from 1.
std::array<int, 2> DosePlane::cellAt(int x, int y) const {
    const int X = imageX(), Y = imageY();
    if (x <= x0 || x >= x0 + X || y >= y0 || y <= y0 - Y) return {0, 0};
    return {(x - x0) * across() / X + 1, (y0 - y) * up() / Y + 1};
}

int DosePlane::top() const {
    return inSpace ? lifted(width(), height(), rise).y - 30 : y0 - int(scaleY * std::max(axisY.length(), height()));
}

void DosePlane::draw(const std::vector<int> &colours, const DosePalette &palette) const {
    ui::Batch together;
    frame();
    if (colours.empty()) {
        ui::setFont(font::small);
        COLTEXTG(edge, x0 + (inSpace ? 200 : 10), top() + (inSpace ? -5 : 10), "There are no data for this layer!");
        ui::setFont(font::text);
        return;
    }
    inSpace ? relief(colours, palette) : map(colours, palette);
    if (!inSpace) grid();
}

/// Pixel by pixel the cell that lies there: cells of any size stand where they belong.
void DosePlane::map(const std::vector<int> &colours, const DosePalette &palette) const {
    const int X = imageX(), Y = imageY(), nx = across(), ny = up();
    ui::Picture picture{X - 1, Y - 1};
    picture.pixels.reserve(std::size_t(X) * std::size_t(Y));
    // The picture starts with its upper row while cells count upward, so y runs down from Y - 1.
    // Pixels 0 and Y are left to the frame.
    for (int y = Y - 1; y > 0; --y) {
        const int *row = &colours[std::size_t(y * ny / Y) * std::size_t(nx)];
        for (int x = 1; x < X; ++x) {
            int c = row[x * nx / X];
            picture.pixels.push_back(palette[std::size_t(c < least || c > most ? 1 : c)]);
        }
    }
    ui::putImage(x0 + 1, y0 - Y + 1, picture);
}

// ---- frame, axes and grid of the map
namespace {

void line(int x1, int y1, int x2, int y2) {
    ui::moveTo(x1, y1);
    ui::lineTo(x2, y2);
}

/// "(*10 )" with its small exponent.
void power(int x, int y, int exponent) {
    if (exponent == 0) return;
    COLTEXTG(names, x, y, exponent > 0 ? "(*10 )" : "(*10  )");
    ui::setFont(font::small);
    COLTEXTG(names, x + 41, y - 4, std::to_string(exponent));
    ui::setFont(font::text);
}

} // namespace

void DosePlane::ticks(const DoseAxis &axis, double end, int apart, const std::function<int(double)> &place,
                      const std::function<void(double, const std::string &, bool)> &draw) const {
    // The pixels of one step decide how many steps to skip. With 75 pixels a step and 40 wanted,
    // no tick is skipped; with 7.5 it takes 6 steps, 45 pixels, so of 8 ticks just the sixth is
    // drawn and none is flagged as the last.
    const double unit = std::pow(10., axis.power), room = std::abs(place(end) - place(0)) / end * axis.step * unit;
    int every = 1;
    while (every < axis.ticks && every * room < apart) ++every;
    for (int k = every; k <= axis.ticks; k += every) {
        double value = k * axis.step, at = value * unit;
        if (at > end * (1 + 1e-6)) break;
        draw(at, axis.step < 1 ? formatted("(F3.1)", value) : std::to_string(std::lround(value)), k == axis.ticks);
    }
}

// Pixels from label to label: of three letters, of one, of one with a last one of two
static constexpr int apartY = 20;
static int apartX(const DoseAxis &axis) { return axis.step < 1 ? 40 : axis.ticks < 10 ? 15 : 20; }

void DosePlane::frame() const {
    if (inSpace) return box();
    const Corners data{x0, top(), x0 + int(scaleX * std::max(axisX.length(), width())), y0};
    ui::setFont(font::text);
    ui::setColour(ink);
    ui::rectangle(false, data.x1, data.y1, data.x2, data.y2);
    COLTEXTG(ink, x0 - 11, y0 + 5, "0");
    ticks(
        axisX, axisX.length(), apartX(axisX), [&](double x) { return flat(x, 0).x; },
        [&](double at, const std::string &label, bool) {
            int x = flat(at, 0).x;
            COLTEXTG(ink, x - 5 * int(label.size()), y0 + 5, label);
            line(x, y0, x, y0 + 5);
        });
    ticks(
        axisY, axisY.length(), apartY, [&](double y) { return flat(0, y).y; },
        [&](double at, const std::string &label, bool last) {
            int y = flat(0, at).y;
            COLTEXTG(ink, x0 - 8 - 10 * int(label.size()), y - (last ? 2 : 7), label);
            line(x0, y, x0 - 5, y);
        });
    const bool below = outer.x2 - data.x2 < 130;
    const int x = below ? data.x2 - 105 : data.x2 + 15, y = below ? y0 + 25 : y0 - 8;
    COLTEXTG(names, x, y, YX() ? "X,mm" : "Z,mm");
    power(x + 45, y, axisX.power);
    COLTEXTG(names, x0 - 30, data.y1 - 23, "Y,mm");
    power(x0 + 20, data.y1 - 23, axisY.power);
}

void DosePlane::grid() const {
    const Corners data{x0, top(), x0 + int(scaleX * std::max(axisX.length(), width())), y0}, cells = image();
    ui::setColour(gridColour);
    ticks(
        axisX, axisX.length(), apartX(axisX), [&](double x) { return flat(x, 0).x; },
        [&](double at, const std::string &, bool last) {
            // The last line is left out where it would fall on the frame, but drawn when the axis
            // ends inside it.
            if (int x = flat(at, 0).x; !last || x < data.x2) line(x, y0 - 1, x, data.y1 + 1);
        });
    ticks(
        axisY, axisY.length(), apartY, [&](double y) { return flat(0, y).y; },
        [&](double at, const std::string &, bool last) {
            if (int y = flat(0, at).y; !last || y > data.y1) line(x0 + 1, y, data.x2 - 1, y);
        });
    ui::setColour(ink);
    ui::rectangle(false, data.x1, data.y1, data.x2, data.y2);
    ui::setColour(edge); // where the detector ends before the frame
    if (cells.x2 < data.x2 - 1) line(cells.x2, y0, cells.x2, cells.y1);
    if (cells.y1 > data.y1 + 1) line(x0, cells.y1, cells.x2, cells.y1);
}
