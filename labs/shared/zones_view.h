// The track view of the labs that run from a task file: the zones of their cylinder in the colours of the substances.
#pragma once
#include "labs/shared/track_view.h"
#include "physics/zones.h"
#include "shell/graph.h"
#include "shell/window.h"

class Log;

/// What the task file says of it. The view changes the colours where the user wants others.
struct ZonesShown {
    const ZoneGrid &grid;
    std::vector<int> &SUBST_COLOUR; // SUBST_COLOUR[0] belongs to substance 1
    int NBZ_NO = 0;                 // substance that projections 3 and 4 leave out
};

class ZonesView {
public:
    /// ZRN2_XYZ_DATA: the frames in the window.
    ZonesView(const ZonesShown &zones, const LabWindow &window, Log &log);

    /// The user chooses projection, angles and colours. Before the run it also draws the frame of the view.
    void ZRN2_XYZ(bool first);
    /// Everything, with the tracks that are there.
    void redraw() const;
    /// More tracks, `ms` apart.
    void add(std::span<const TrackPoint> points, int ms, const std::function<bool()> &enough) {
        tracks.add(points);
        pane.draw(points, colours, ms, enough);
    }

    void ZRN2_XYZ_FIGURE() const; // the zones
    void ZRN2_XYZ_UST() const;    // the axes
    void ZRN2_XYZ_TXT() const;    // sizes and projection, above them

    TrackPane pane;
    KeptTracks tracks;
    TRACK_COLOURS colours;
    GraphFrame graph; // the results, in the place of the view

private:
    void ZRN2_XYZ_PODG(); // fits the projection into its frame
    void look() const;    // axes and outline, for the choice of a projection
    void axes() const;
    void sectionXY() const;
    void sectionZY() const;
    void inSpace() const;
    void layerText() const;
    void chooseColours();
    int substance(int IZ, int IR) const { return zones.grid.HOMEP[std::size_t((IR - 1) * zones.grid.LZ + IZ)]; }
    int colour(int NB) const { return zones.SUBST_COLOUR[std::size_t(NB) - 1]; }
    bool hidden(int IZ, int IR) const;

    ZonesShown zones;
    const LabWindow &window;
    Log &log;
    double DZ, DR; // cm
    int NZCZ;      // layer whose section projection 1 shows
};
