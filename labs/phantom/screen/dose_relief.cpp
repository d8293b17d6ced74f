#include "labs/phantom/screen/dose_relief.h"
#include "constants/units.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <cmath>

static constexpr int ink = 0, names = 9, gridColour = 7, dashed = 0xFF00, solid = 0xFFFF;

DoseRelief::DoseRelief(const DoseMap &map)
    : alfa(map.layer.YX() ? 45 : 30)
    , beta(75)
    , map(map) {
    fit();
}

/// As large as fits between the panel and the buttons, below the texts.
void DoseRelief::fit() {
    constexpr int margin = 60;
    cosA = std::cos(alfa * degree), sinA = std::sin(alfa * degree), cosB = std::cos(beta * degree);
    rise = int(doseAxisLength * std::sin(beta * degree));
    ground = map.outer.y2 - below;
    const int room = map.outer.x2 - map.x0, height = ground - map.outer.y1 - above - rise;
    const double X = map.imageX(), Y = map.imageY();
    const double wide = X * cosA + Y * sinA, high = (X * sinA + Y * cosA) * cosB;
    scale = (room - 2 * margin) / wide;
    if (high * scale > height) scale = height / high;
    x0 = map.x0 + int((room - wide * scale) / 2 + Y * sinA * scale);
}

ui::Point DoseRelief::at(double x, double y, int up) const {
    x *= map.scaleX * scale, y *= map.scaleY * scale;
    return {x0 + int(std::lround(x * cosA - y * sinA)), ground - int(std::lround((x * sinA + y * cosA) * cosB)) - up};
}

static void line(ui::Point from, ui::Point to) {
    ui::moveTo(from.x, from.y);
    ui::lineTo(to.x, to.y);
}

static void power(int x, int y, int exponent) {
    if (exponent == 0) return;
    COLTEXTG(names, x, y, "(*10");
    COLTEXTG(names, x + 32, y - 4, std::to_string(exponent));
    COLTEXTG(names, x + (exponent < 0 ? 48 : 40), y, ")");
}

static void tick(ui::Point p, int dx, int dy) {
    ui::setColour(ink);
    line(p, {p.x + dx, p.y + dy});
}

/// The ground with the walls behind it, their grid and the labels of all three axes.
void DoseRelief::drawFrame() const {
    ui::setFont(font::small);
    drawGroundGrid();
    if (rise > 0) drawDoseGrid();
    drawEdges();
    ui::setFont(font::text);
}

/// The lines go over the ground, then up the wall behind.
void DoseRelief::drawGroundGrid() const {
    const double X = map.layer.width(), Y = map.layer.height();
    auto wall = [&](double x1, double y1, double x2, double y2) {
        ui::setColour(gridColour);
        line(at(x1, y1), at(x2, y2));
        line(at(x2, y2), at(x2, y2, rise));
    };
    // Labels stand apart along the axis as it runs on the screen: below one another they need half the room.
    auto apart = [&](double scaleOfMap, double across, double up) {
        return scaleOfMap * scale * std::max(across, 2 * up * cosB);
    };
    auto room = [](const DoseAxis &axis) { return axis.step < 1 ? 34 : 26; }; // a label of three or two letters
    map.axisX.mark(X, apart(map.scaleX, cosA, sinA), room(map.axisX), [&](double mm, const std::string &label, bool) {
        if (mm < 0.99 * X) wall(mm, 0, mm, Y);
        const ui::Point p = at(mm, 0);
        tick(p, 0, 5);
        COLTEXTG(ink, p.x - 4 * int(label.size()) + int(18 * sinA * sinA), p.y + (alfa > 75 ? -6 : 6), label);
    });
    map.axisY.mark(Y, apart(map.scaleY, sinA, cosA), room(map.axisY), [&](double mm, const std::string &label, bool) {
        if (mm < 0.99 * Y) wall(0, mm, X, mm);
        const ui::Point p = at(0, mm);
        tick(p, 0, 5);
        if (mm < 0.99 * Y) COLTEXTG(ink, p.x - 8 * int(label.size()) - 2, p.y + 4, label);
    });
}

/// Tenths of the highest dose, on both walls.
void DoseRelief::drawDoseGrid() const {
    const double X = map.layer.width(), Y = map.layer.height();
    for (int k = 1; k <= 10; ++k) {
        const int up = rise * k / 10;
        ui::setColour(gridColour);
        line(at(0, Y, up), at(X, Y, up));
        line(at(X, Y, up), at(X, 0, up));
        const ui::Point p = at(0, Y, up);
        tick(p, -5, 0);
        if (rise >= 160 || k % (rise >= 80 ? 2 : 5) == 0)
            COLTEXTG(ink, p.x - 33, p.y - 7, formatted("(F3.1)", 0.1 * k));
    }
}

/// The edges of the box and the names of the axes.
void DoseRelief::drawEdges() const {
    const double X = map.layer.width(), Y = map.layer.height();
    const ui::Point corner = at(0, 0), endX = at(X, 0), endY = at(0, Y);
    ui::setColour(ink);
    line(corner, endX), line(corner, endY), line(endY, at(0, Y, rise));
    ui::setLineStyle(dashed);
    line(endY, at(X, Y)), line(at(X, Y), at(X, Y, rise));
    line(endX, at(X, 0, rise)), line(endX, at(X, Y));
    ui::setLineStyle(solid);
    tick(corner, 0, 5);
    COLTEXTG(ink, corner.x - 3, corner.y + 6, "0");

    COLTEXTG(names, endX.x + 5, endX.y - 38, map.layer.YX() ? "X,mm" : "Z,mm");
    power(endX.x + 3, endX.y - 20, map.axisX.power);
    const int aside = alfa < 20 ? 50 : 0; // there the labels of Y stand below one another
    COLTEXTG(names, endY.x - 46 - aside, endY.y + 6, "Y,mm");
    power(endY.x - 52 - aside, endY.y + 24, map.axisY.power);
    if (rise > 0) COLTEXTG(names, endY.x - 52, endY.y - rise - 25, "D/Dmax");
}

namespace {

/// A parallelogram on the screen, column by column.
class Columns {
public:
    explicit Columns(int width)
        : low(std::size_t(width))
        , high(std::size_t(width)) {}

    /// Calls column(x, top, bottom) for each; x counts from `left`.
    template <class Column> void fill(const std::array<ui::Point, 4> &corners, int left, Column column) {
        auto [first, last] = std::minmax_element(corners.begin(), corners.end(),
                                                 [](const ui::Point &a, const ui::Point &b) { return a.x < b.x; });
        const int from = first->x - left, to = last->x - left;
        for (int x = from; x <= to; ++x) low[std::size_t(x)] = 1 << 20, high[std::size_t(x)] = -1;
        auto take = [&](int x, int y) {
            int &top = low[std::size_t(x)], &bottom = high[std::size_t(x)];
            top = std::min(top, y), bottom = std::max(bottom, y);
        };
        for (std::size_t k = 0; k < 4; ++k) {
            ui::Point a = corners[k], b = corners[(k + 1) % 4];
            if (a.x > b.x) std::swap(a, b);
            take(a.x - left, a.y), take(b.x - left, b.y);
            for (int x = a.x + 1; x < b.x; ++x) take(x - left, a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x));
        }
        for (int x = from; x <= to; ++x) column(x, low[std::size_t(x)], high[std::size_t(x)]);
    }

private:
    std::vector<int> low, high;
};

} // namespace

/// From the far rows to the near ones, which cover them.
void DoseRelief::fill(const std::vector<int> &colours, const DosePalette &palette) const {
    const double X = map.layer.width(), Y = map.layer.height();
    const int nx = map.layer.across(), ny = map.layer.up(), left = at(0, Y).x, top = this->top();
    ui::Picture picture = ui::getImage(left, top, at(X, 0).x, ground);
    auto pixel = [&](int x, int y) -> std::uint32_t & {
        return picture.pixels[std::size_t(y - top) * std::size_t(picture.width) + std::size_t(x)];
    };
    Columns columns(picture.width);
    const double dx = X / nx, dy = Y / ny;
    std::vector<ui::Point> far(std::size_t(nx) + 1), near(std::size_t(nx) + 1); // corners of the row
    auto corners = [&](std::vector<ui::Point> &row, int j) {
        for (int i = 0; i <= nx; ++i) row[std::size_t(i)] = at(i * dx, j * dy);
    };
    corners(near, ny);
    for (int j = ny; j > 0; --j) {
        std::swap(far, near);
        corners(near, j - 1);
        for (int i = nx; i > 0; --i) {
            const int c = colours[std::size_t(j - 1) * std::size_t(nx) + std::size_t(i) - 1];
            if (c == noDose) continue;
            const int h = c * rise / 255;
            const std::size_t k = std::size_t(i);
            columns.fill({far[k - 1], far[k], near[k], near[k - 1]}, left, [&](int x, int from, int to) {
                for (int y = from; y <= to; ++y) pixel(x, y - h) = palette[std::size_t(c)];
                if (!columns3D) return;
                for (int y = to - h + 1; y <= to; ++y) // the column fades towards the ground
                    pixel(x, y) = palette[std::size_t((c - 1) * (to - y) / std::max(h, 1)) + 1];
            });
        }
    }
    ui::putImage(left, top, picture);
    ui::setColour(ink); // the near edges of the ground again
    line(at(0, 0), at(X, 0));
    line(at(0, 0), at(0, Y));
}
