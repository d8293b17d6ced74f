// The track view of the DEMO lab: its projections, and the tracks as they grow.
#pragma once
#include "physics/tracks.h"

struct Demo;

/// Places of the view in the window, from the window's width.
void layOut(Demo &lab);
/// The user chooses the projection by key.
void DEMO_XYZ(Demo &lab);
/// Fits the projection to the cylinder: after every change of its size.
void DEMO_XYZ_PODG(Demo &lab);
void DEMO_XYZ_UST(const Demo &lab); // axes and cylinder

/// An empty view for new tracks, and the whole view with its texts after a change of size.
void clearTracks(const Demo &lab);
void redrawView(Demo &lab);

/// How long the drawing rests at a piece of track that begins with this particle, ms.
int pauseAt(const TrackPoint &point, int DELAY_MS, double E0);
/// Draws pieces of track, at the pace that the delay sets. What the user wants meanwhile ends it.
void DEMO_TR(Demo &lab, std::span<const TrackPoint> points);
