// The window in which a lab shows its tracks: projections of the cylinder with their scales and axes, and the lines.
#pragma once
#include "physics/tracks.h"
#include "platform/graphics.h"
#include "shell/track_frame.h"

struct TrackPane : TrackView {
    TRACK_FRAMES frames;             // frames.projection is the track box: nxmitr, nymatr, nxmatr, nymitr
    bool fills = false;              // from the side a cylinder of any shape fills the frame; else it keeps its shape
    int n0ox = 0, n0oy = 0;          // pixel of the middle
    int n0ox3 = 0, n0oy3 = 0;        // pixel of the origin in the XYZ and ZXY views
    double a_psi = 0.65, a_fi = 0.2; // squared sines of the turn about the vertical axis and of the tilt
    double a_rot = 0.5;              // the same of the ZXY view's turn about the Z axis
    double dx_tr = 1, dy_tr = 1;     // cm a pixel
    int edge = 7, edgeInSpace = 140; // colours of the outline

    /// Looks at a cylinder of length DZ and radius DR in projection NGEOM: sets angles, track box and scales.
    void fit(double DZ, double DR);

    /// The axes, and the outline of the cylinder: a circle, a rectangle, the box around it, or its edges from above.
    void axes(double DZ, double DR) const;
    void outline(double DZ, double DR) const;
    const char *caption() const; // "Geometry 2 (ZY)"

    /// Calls line(point, from, to) as TrackView::lines does, for strokes of a pixel at least: shorter pieces of track
    /// join, and what is left at a track's end is a dot.
    template <class Line> void strokes(std::span<const TrackPoint> points, Line line) const {
        const TrackPoint *first = nullptr;
        Point begin{}, end{};
        auto finish = [&] {
            if (first && (begin.u != end.u || begin.v != end.v)) line(*first, begin, end);
        };
        lines(points, [&](const TrackPoint &point, Point from, Point to) {
            if (!first || from.u != end.u || from.v != end.v || point.NP != first->NP) {
                finish();
                first = &point, begin = from;
            }
            end = to;
            if (std::abs(end.u - begin.u) < dx_tr && std::abs(end.v - begin.v) < dy_tr) return;
            line(*first, begin, end);
            first = &point, begin = end;
        });
        finish();
    }

    /// How much of the picture tracks fill: their length on it, in widths of it.
    double widths(std::span<const TrackPoint> points) const;

    /// Draws tracks in one go.
    void draw(std::span<const TrackPoint> points, const TRACK_COLOURS &colours) const;
    void stroke(int colour, Point from, Point to) const;
    /// Draws them piece by piece, `ms` apart, until the user has seen enough.
    void draw(std::span<const TrackPoint> points, const TRACK_COLOURS &colours, int ms,
              const std::function<bool()> &enough) const;

    /// While it lives, drawing is in cm of the projection and stays in the track box. Then the whole window is back.
    struct Viewport {
        explicit Viewport(const TrackPane &pane);
        ~Viewport();
    };

    ui::WorldPoint image(double X, double Y, double Z) const {
        Point p = project(X, Y, Z);
        return {p.u, p.v};
    }
    /// The circle of radius R about the axis at depth Z.
    std::vector<ui::WorldPoint> ring(double R, double Z) const;

private:
    bool fromSide() const { return NGEOM == 2 || (NGEOM == 4 && ZX); }
    void lookFromSide(double DZ, double DR);
    void fillFrame();
    void axesXY() const;
    void axisZY() const;
    void axesInSpace(double DZ, double DR) const;
};

/// The tracks that a view shows, so that it can show them in another projection, too.
class KeptTracks {
public:
    void add(std::span<const TrackPoint> points) {
        constexpr std::size_t room = 100'000;
        if (all.size() + points.size() > room) return;
        const std::size_t first = all.size();
        all.insert(all.end(), points.begin(), points.end());
        all[first].PEN = true; // whatever was kept before it
    }
    void clear() { all.clear(); }
    operator std::span<const TrackPoint>() const { return all; }

private:
    std::vector<TrackPoint> all;
};

/// What a convex figure covers while it moves along `way`: a cylinder's body seen from outside.
std::vector<ui::WorldPoint> swept(const std::vector<ui::WorldPoint> &figure, ui::WorldPoint way);
