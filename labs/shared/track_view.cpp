/*
 * Projects a cylinder onto the window and draws its axes, outline and tracks. fit() must run
 * first: from NGEOM and ZX it sets the sines and cosines, the bounds in cm, the pixel box
 * frames.projection and the scales, and the drawing methods read these. Tracks and the views in
 * space are drawn in cm through a Viewport, while letters and the flat outlines are placed in
 * window pixels without one. swept() stands apart and uses none of this state.
 */
#include "labs/shared/track_view.h"
#include "platform/program.h"
#include "platform/window.h"
#include "shell/texts.h"
#include <cmath>
#include <numbers>

static constexpr int ink = 9, dashed = 0xFF00, solid = 0xFFFF;
static constexpr int least = 40; // pixels: a foil or a needle can still be seen

void TrackPane::fit(double DZ, double DR) {
    const Corners &frame = frames.inner;
    n0ox = (frame.x1 + frame.x2) / 2, n0oy = (frame.y1 + frame.y2) / 2;
    cos_fi = 1, sin_fi = 0;
    switch (NGEOM) {
    case 1: {
        // The box is a square about the middle, so the circle stays round. A frame 400 pixels high
        // gives a half of 199 when fills is set, otherwise 197.
        int half = (frame.y2 - frame.y1) / 2 - (fills ? 1 : 3);
        cos_psi = 1, sin_psi = 0;
        frames.projection = {n0ox - half, n0oy - half, n0ox + half, n0oy + half};
        xmitr = ymitr = -DR, xmatr = ymatr = DR;
        break;
    }
    case 2:
        cos_psi = 0, sin_psi = 1;
        xmitr = 0, xmatr = DZ, ymitr = -DR, ymatr = DR;
        lookFromSide(DZ, DR);
        break;
    case 3:
        // a_psi and a_fi are squared sines and must lie from 0 to 1, or a root becomes NaN. 0.65
        // gives a sine of 0.806 and a cosine of 0.592.
        sin_psi = std::sqrt(a_psi), cos_psi = std::sqrt(1 - a_psi);
        sin_fi = std::sqrt(a_fi), cos_fi = std::sqrt(1 - a_fi);
        // xmitr is negative, so subtracting it adds the radius at the far end: with DZ = 10, DR =
        // 5 and a_psi = 0.65 the bounds are about -2.96 and 11.02.
        xmitr = -DR * cos_psi, xmatr = DZ * sin_psi - xmitr;
        ymatr = DR * (sin_fi * sin_psi + cos_fi), ymitr = -(ymatr + DZ * sin_fi * cos_psi);
        fillFrame();
        break;
    case 4:
        if (ZX) {
            // Set outright, not from a_rot and a_fi, because this view looks straight from the
            // side. It shares its bounds with case 2.
            cos_psi = cos_fi = 0, sin_psi = sin_fi = 1;
            xmitr = 0, xmatr = DZ, ymitr = -DR, ymatr = DR;
            lookFromSide(DZ, DR);
            break;
        }
        sin_rot = std::sqrt(a_rot), cos_rot = std::sqrt(1 - a_rot);
        sin_fi = std::sqrt(a_fi), cos_fi = std::sqrt(1 - a_fi);
        xmitr = -DR, xmatr = DR;
        ymitr = -DR * cos_fi, ymatr = DZ * sin_fi - ymitr;
        fillFrame();
    }
    const Corners &box = frames.projection;
    // Comes last because it needs the final bounds and the final box of whichever case ran.
    dx_tr = (xmatr - xmitr) / (box.x2 - box.x1), dy_tr = (ymatr - ymitr) / (box.y2 - box.y1);
}

void TrackPane::lookFromSide(double DZ, double DR) {
    const Corners &frame = frames.inner;
    Corners &box = frames.projection;
    if (fills) {
        box = {frame.x1 + 1, frame.y1 + 1, frame.x2 - 1, frame.y2 - 1};
        return;
    }
    box = {frame.x1 + 3, frame.y1 + 5, frame.x2 - 3, frame.y2 - 5};
    // A cylinder longer in shape than the frame takes the full width, and its height follows; a
    // shorter one takes the full height. In a frame of 600 by 400, DZ = 10 and DR = 1 give 5 >
    // 1.5, a box 594 wide and a half height of 59.
    if (DZ / (2 * DR) > double(frame.x2 - frame.x1) / (frame.y2 - frame.y1)) {
        int half = std::max(least / 2, int(DR * (box.x2 - box.x1) / DZ));
        box.y1 = n0oy - half, box.y2 = n0oy + half;
    } else {
        // Where the least size takes over, the shape is no longer kept and dx_tr and dy_tr differ:
        // a foil that comes to 19 pixels is drawn 40 wide.
        box.x2 = box.x1 + std::max(least, int(DZ * (n0oy - box.y1) / DR));
    }
}

/// One scale for both axes, in the middle of the frame.
void TrackPane::fillFrame() {
    constexpr int margin = 10;
    const Corners &frame = frames.inner;
    int width = frame.x2 - frame.x1 - 2 * margin, height = frame.y2 - frame.y1 - 2 * margin;
    // The tighter axis decides. With 600 by 400 pixels free and a picture of 20 by 10 cm the
    // scales are 30 and 40; 30 is taken, giving 600 by 300 pixels with 50 spare above and below.
    double pixels = std::min(width / (xmatr - xmitr), height / (ymatr - ymitr)); // a cm
    int across = std::max(least, int(pixels * (xmatr - xmitr))), down = std::max(least, int(pixels * (ymatr - ymitr)));
    int left = frame.x1 + margin + (width - across) / 2, top = frame.y1 + margin + (height - down) / 2;
    frames.projection = {left, top, left + across, top + down};
    // Pixels count downwards and cm upwards, so the origin's row is measured from ymatr, its
    // column from xmitr.
    n0ox3 = left - int(across * xmitr / (xmatr - xmitr)), n0oy3 = top + int(down * ymatr / (ymatr - ymitr));
}

const char *TrackPane::caption() const {
    static constexpr const char *captions[] = {"Geometry 1 (XY)", "Geometry 2 (ZY)", "Geometry 3 (XYZ)",
                                               "Geometry 4 (ZXY)"};
    // NGEOM must be 1 to 4, as it indexes the table.
    return NGEOM == 4 && ZX ? "Geometry 4 (ZX)" : captions[NGEOM - 1];
}

// ---- axes
static void line(int x1, int y1, int x2, int y2) {
    ui::moveTo(x1, y1);
    ui::lineTo(x2, y2);
}

void TrackPane::axesXY() const {
    ui::Batch together;
    const Corners &box = frames.projection;
    COLTEXTG(ink, box.x2 + 10, n0oy, "X");
    line(n0ox, n0oy, n0ox, box.y1);
    line(n0ox, n0oy, box.x2, n0oy);
    COLTEXTG(ink, n0ox, n0oy, "O");
    COLTEXTG(ink, n0ox - 10, box.y1, "Y");
}

void TrackPane::axisZY() const {
    ui::Batch together;
    const Corners &box = frames.projection;
    int middle = box.y1 + (box.y2 - box.y1) / 2;
    ui::setColour(ink);
    line(box.x1, middle, box.x2, middle);
    COLTEXTG(ink, box.x1 - 15, middle, "O");
    COLTEXTG(ink, box.x1 - 15, box.y1, NGEOM == 2 ? "Y" : "X");
    COLTEXTG(ink, box.x2 + 5, middle, "Z");
}

void TrackPane::axesInSpace(double DZ, double DR) const {
    ui::Batch together;
    ui::WorldPoint X = image(DR, 0, 0), Y = image(0, DR, 0), Z = image(0, 0, DZ);
    {
        // The braces end the Viewport before the letters, which are placed in pixels of the whole
        // window.
        Viewport inside(*this);
        auto axis = [](ui::WorldPoint to, int style) {
            ui::setLineStyle(std::uint16_t(style));
            ui::moveToW(0, 0);
            ui::lineToW(to.x, to.y);
            ui::setLineStyle(solid);
        };
        ui::setColour(ink);
        axis(X, solid), axis({-X.x, -X.y}, dashed);
        axis(Y, solid), axis({-Y.x, -Y.y}, dashed);
        axis(Z, solid);
    }
    auto letter = [&](ui::WorldPoint at, int right, int up, const char *text) { // pixels beside a point
        const Corners &box = frames.projection;
        // Turns cm into window pixels by hand, since no Viewport is alive here; y is taken down
        // from ymatr.
        COLTEXTG(ink, box.x1 + int((at.x - xmitr) / dx_tr) + right, box.y1 + int((ymatr - at.y) / dy_tr) - up, text);
    };
    letter({0, 0}, -10, 12, "O");
    letter(X, 0, 0, "X"), letter(Y, 5, 3, "Y");
    NGEOM == 4 ? letter(Z, -12, 0, "Z") : letter(Z, 0, 0, "Z");
}

void TrackPane::axes(double DZ, double DR) const {
    if (NGEOM == 1) return axesXY();
    fromSide() ? axisZY() : axesInSpace(DZ, DR);
}

void TrackPane::outline(double DZ, double DR) const {
    ui::Batch together;
    const Corners &box = frames.projection;
    ui::setColour(NGEOM == 1 || fromSide() ? edge : edgeInSpace);
    // Circle and rectangle use the box's window pixels, so they must be drawn before the Viewport
    // below exists.
    if (NGEOM == 1) return ui::ellipse(false, box.x1, box.y1, box.x2, box.y2);
    if (fromSide()) return ui::rectangle(false, box.x1, box.y1, box.x2, box.y2);

    Viewport inside(*this);
    auto edges = [&](const std::vector<ui::WorldPoint> &points) {
        ui::moveToW(points[0].x, points[0].y);
        for (const ui::WorldPoint &p : points) ui::lineToW(p.x, p.y);
    };
    if (NGEOM == 4) {
        ui::polygonW(false, ring(DR, 0));
        ui::polygonW(false, ring(DR, DZ));
        // The sides of the cylinder touch both rings at their outermost points, u = -DR and u =
        // DR, and rise by DZ * sin_fi.
        for (double u : {xmitr, xmatr}) edges({{u, 0}, {u, DZ * sin_fi}});
        return;
    }
    auto corner = [&](int x, int y, double Z) { return image(x * DR, y * DR, Z); };
    ui::setLineStyle(dashed); // what the box itself hides
    // The three dashed edges meet at the corner (1, -1, 0). The solid calls below draw the other
    // nine of the box's twelve edges.
    edges({corner(-1, -1, 0), corner(1, -1, 0), corner(1, 1, 0)});
    edges({corner(1, -1, 0), corner(1, -1, DZ)});
    ui::setLineStyle(solid);
    edges({corner(1, 1, 0), corner(-1, 1, 0), corner(-1, -1, 0), corner(-1, -1, DZ), corner(1, -1, DZ),
           corner(1, 1, DZ), corner(-1, 1, DZ), corner(-1, -1, DZ)});
    edges({corner(1, 1, 0), corner(1, 1, DZ)});
    edges({corner(-1, 1, 0), corner(-1, 1, DZ)});
}

// ---- figures
TrackPane::Viewport::Viewport(const TrackPane &pane) {
    const Corners &box = pane.frames.projection;
    ui::setViewport(box.x1, box.y1, box.x2, box.y2);
    ui::setWorld(pane.xmitr, pane.ymitr, pane.xmatr, pane.ymatr);
}

TrackPane::Viewport::~Viewport() { ui::setViewport(0, 0, ui::width - 1, ui::height - 1); }

std::vector<ui::WorldPoint> TrackPane::ring(double R, double Z) const {
    constexpr int corners = 60;
    std::vector<ui::WorldPoint> points;
    for (int i = 0; i < corners; ++i) {
        // The corners stand 6 degrees apart. The first is not repeated at the end, so whoever
        // draws the ring must close it.
        double angle = 2 * std::numbers::pi * i / corners;
        points.push_back(image(R * std::cos(angle), R * std::sin(angle), Z));
    }
    return points;
}

/// The hull of the figure at both ends of its way (Andrew's monotone chain).
std::vector<ui::WorldPoint> swept(const std::vector<ui::WorldPoint> &figure, ui::WorldPoint way) {
    std::vector<ui::WorldPoint> points = figure, hull;
    for (const ui::WorldPoint &p : figure) points.push_back({p.x + way.x, p.y + way.y});
    // The chain needs this order, by x and then by y; the second side walks the same points
    // backwards.
    std::sort(points.begin(), points.end(), [](auto &a, auto &b) { return a.x < b.x || (a.x == b.x && a.y < b.y); });
    auto turnsLeft = [](auto &a, auto &b, auto &c) {
        // Strictly greater, so points on a straight line and duplicates count as no left turn and
        // are dropped. From (0,0) over (1,0) to (1,1) the value is 1, a left turn.
        return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) > 0;
    };
    for (int side = 0; side < 2; ++side) {
        // Keeps the second side from removing points that the first has settled.
        std::size_t from = hull.size();
        for (const ui::WorldPoint &p : points) {
            while (hull.size() >= from + 2 && !turnsLeft(hull[hull.size() - 2], hull.back(), p)) hull.pop_back();
            hull.push_back(p);
        }
        // The last point is also the first of the next side, and would stand twice. This needs at
        // least one point, so the figure must not be empty.
        hull.pop_back(); // begins the other side
        std::reverse(points.begin(), points.end());
    }
    return hull;
}

// ---- tracks
double TrackPane::widths(std::span<const TrackPoint> points) const {
    double pixels = 0;
    lines(points, [&](const TrackPoint &, Point from, Point to) {
        // Each axis is scaled by itself, since dx_tr and dy_tr can differ. A track of 1500 pixels
        // in a box 500 wide counts as 3.
        pixels += std::hypot((to.u - from.u) / dx_tr, (to.v - from.v) / dy_tr);
    });
    return pixels / (frames.projection.x2 - frames.projection.x1);
}

void TrackPane::draw(std::span<const TrackPoint> points, const TRACK_COLOURS &colours) const {
    ui::Batch together;
    Viewport inside(*this);
    int colour = -1;
    // NAN is unequal to everything, so the first stroke is sure to move the pen; later ones move
    // it only where the track breaks.
    Point at{NAN, NAN}; // where the last stroke ended
    strokes(points, [&](const TrackPoint &point, Point from, Point to) {
        if (int wanted = colours.of(point.NP); wanted != colour) ui::setColour(colour = wanted);
        if (from.u != at.u || from.v != at.v) ui::moveToW(from.u, from.v);
        ui::lineToW(to.u, to.v);
        at = to;
    });
}

void TrackPane::stroke(int colour, Point from, Point to) const {
    ui::Batch together;
    Viewport inside(*this);
    ui::setColour(colour);
    ui::moveToW(from.u, from.v);
    ui::lineToW(to.u, to.v);
}

void TrackPane::draw(std::span<const TrackPoint> points, const TRACK_COLOURS &colours, int ms,
                     const std::function<bool()> &enough) const {
    if (ms == 0 || enough()) return draw(points, colours);
    strokes(points, [&](const TrackPoint &point, Point from, Point to) {
        // stroke() has its own Batch and Viewport, and both end before the pause. Once enough() is
        // true the remaining strokes follow without pauses, so the picture is still completed.
        stroke(colours.of(point.NP), from, to);
        if (!enough()) ui::sleepMs(ms);
    });
}
