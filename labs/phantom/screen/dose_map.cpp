#include "labs/phantom/screen/dose_map.h"
#include "platform/text.h"
#include "shell/texts.h"

static constexpr int ink = 0, names = 9, gridColour = 7, edge = 12;

DoseMap::DoseMap(const DoseLayer &layer, const Corners &outer)
    : layer(layer)
    , outer(outer)
    , axisX(doseAxis(layer.width(), layer.plane))
    , axisY(doseAxis(layer.height(), layer.plane))
    , x0(outer.x1 + 300)
    , y0(outer.y2 - 50) {
    constexpr int visible = 40; // pixels that a thin detector has at least
    const int room = std::min(outer.x2 - outer.x1 - 320, outer.y2 - outer.y1 - 200);
    const double endX = std::max(axisX.length(), layer.width()), endY = std::max(axisY.length(), layer.height());
    const double scale = room / std::max(endX, endY) * (1 + 1e-12);
    scaleX = std::max(scale, visible / endX), scaleY = std::max(scale, visible / endY);
}

ui::Point DoseMap::at(double x, double y) const {
    return {x0 + int(std::lround(x * scaleX)), y0 - int(std::lround(y * scaleY))};
}

std::array<int, 2> DoseMap::cellAt(int x, int y) const {
    const int X = imageX(), Y = imageY();
    if (x <= x0 || x >= x0 + X || y >= y0 || y <= y0 - Y) return {0, 0};
    return {(x - x0) * layer.across() / X + 1, (y0 - y) * layer.up() / Y + 1};
}

Corners DoseMap::frame() const {
    return {x0, y0 - int(scaleY * std::max(axisY.length(), layer.height())),
            x0 + int(scaleX * std::max(axisX.length(), layer.width())), y0};
}

/// Pixel by pixel the cell that lies there: cells of any size stand where they belong.
void DoseMap::fill(const std::vector<int> &colours, const DosePalette &palette) const {
    const int X = imageX(), Y = imageY(), nx = layer.across(), ny = layer.up();
    ui::Picture picture{X - 1, Y - 1};
    picture.pixels.reserve(std::size_t(X) * std::size_t(Y));
    for (int y = Y - 1; y > 0; --y) {
        const int *row = &colours[std::size_t(y * ny / Y) * std::size_t(nx)];
        for (int x = 1; x < X; ++x) picture.pixels.push_back(palette[std::size_t(row[x * nx / X])]);
    }
    ui::putImage(x0 + 1, y0 - Y + 1, picture);
}

// ---- frame, axes and grid
static void line(int x1, int y1, int x2, int y2) {
    ui::moveTo(x1, y1);
    ui::lineTo(x2, y2);
}

/// "(*10 )" with its small exponent.
static void power(int x, int y, int exponent) {
    if (exponent == 0) return;
    COLTEXTG(names, x, y, exponent > 0 ? "(*10 )" : "(*10  )");
    ui::setFont(font::small);
    COLTEXTG(names, x + 41, y - 4, std::to_string(exponent));
    ui::setFont(font::text);
}

// Pixels from label to label: of three letters, of one, of one with a last one of two
static constexpr int roomY = 20;
static int roomX(const DoseAxis &axis) { return axis.step < 1 ? 40 : axis.ticks < 10 ? 15 : 20; }

void DoseMap::drawFrame() const {
    const Corners data = frame();
    ui::setFont(font::text);
    ui::setColour(ink);
    ui::rectangle(false, data.x1, data.y1, data.x2, data.y2);
    COLTEXTG(ink, x0 - 11, y0 + 5, "0");
    axisX.mark(axisX.length(), scaleX, roomX(axisX), [&](double mm, const std::string &label, bool) {
        const int x = at(mm, 0).x;
        COLTEXTG(ink, x - 5 * int(label.size()), y0 + 5, label);
        line(x, y0, x, y0 + 5);
    });
    axisY.mark(axisY.length(), scaleY, roomY, [&](double mm, const std::string &label, bool last) {
        const int y = at(0, mm).y;
        COLTEXTG(ink, x0 - 8 - 10 * int(label.size()), y - (last ? 2 : 7), label);
        line(x0, y, x0 - 5, y);
    });
    const bool below = outer.x2 - data.x2 < 130;
    const int x = below ? data.x2 - 105 : data.x2 + 15, y = below ? y0 + 25 : y0 - 8;
    COLTEXTG(names, x, y, layer.YX() ? "X,mm" : "Z,mm");
    power(x + 45, y, axisX.power);
    COLTEXTG(names, x0 - 30, data.y1 - 23, "Y,mm");
    power(x0 + 20, data.y1 - 23, axisY.power);
}

void DoseMap::drawGrid() const {
    const Corners data = frame(), cells = image();
    ui::setColour(gridColour);
    axisX.mark(axisX.length(), scaleX, roomX(axisX), [&](double mm, const std::string &, bool last) {
        if (const int x = at(mm, 0).x; !last || x < data.x2) line(x, y0 - 1, x, data.y1 + 1);
    });
    axisY.mark(axisY.length(), scaleY, roomY, [&](double mm, const std::string &, bool last) {
        if (const int y = at(0, mm).y; !last || y > data.y1) line(x0 + 1, y, data.x2 - 1, y);
    });
    ui::setColour(ink);
    ui::rectangle(false, data.x1, data.y1, data.x2, data.y2);
    ui::setColour(edge); // where the detector ends before the frame
    if (cells.x2 < data.x2 - 1) line(cells.x2, y0, cells.x2, cells.y1);
    if (cells.y1 > data.y1 + 1) line(x0, cells.y1, cells.x2, cells.y1);
}
