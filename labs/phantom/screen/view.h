// The phantom in the track view: how it is looked at, its figure, and what the user sets there before the run.
#pragma once
#include "labs/phantom/task.h"
#include "labs/shared/track_view.h"
#include "shell/window.h"

class PhantomView {
public:
    /// PHAN_XYZ_DATA: the frames in the window, and the bevelled frame around them.
    PhantomView(PhantomTask &task, const LabWindow &window, Log &log);

    /// The user chooses projection, angles and colours.
    void PHAN_XYZ();
    /// The user sets the radius of rotation.
    void PHAN_CHROT();

    /// Looks in another projection.
    void PHAN_XYZ_PODG(int NGEOM);
    /// The next zone in the section of projection XY.
    void nextZone();
    /// Everything, with the tracks that are there.
    void redraw() const;
    /// More tracks, `ms` apart; in projection XY only those that fly forward in the shown zone.
    void add(std::span<const TrackPoint> points, int ms, const std::function<bool()> &enough);

    TrackPane pane;
    KeptTracks tracks;

private:
    void draw(std::span<const TrackPoint> points, int ms, const std::function<bool()> &enough) const;
    void look() const;            // axes and outline, for the choice of a projection
    void PHAN_XYZ_FIGURE() const; // the phantom
    void PHAN_XYZ_UST() const;    // axes and edges
    void PHAN_XYZ_TXT() const;    // sizes and projection, above them
    void logProjection();
    void showRadius() const;
    void chooseColours();

    PhantomTask &task;
    const LabWindow &window;
    Log &log;
    TRACK_COLOURS colours;
    double DZ, DR;    // cm
    int NZCZ;         // the zone in projection XY
    bool logged[5]{}; // projections that the results file describes
};
