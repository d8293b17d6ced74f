// Frames of the track view, and the legends of the particles' colours and least energies.
#pragma once
#include "shell/buttons.h"

struct Corners {
    int x1, y1, x2, y2;
};

struct TRACK_FRAMES {
    Corners outer{}, inner{}; // the track area and the line inside it
    Corners projection{};     // where the current projection draws
    int background = 15;
};
/// Clears the whole track area (0) or the current projection (1).
void ZRN2_XYZ_ER(const TRACK_FRAMES &frames, int mode);

/// Palette entries of the tracks.
struct TRACK_COLOURS {
    int electrons = 107, positrons = 93, photons = 122, protons = 45;
    int of(int NP) const { return NP == 0 ? photons : NP == 1 ? electrons : NP == 2 ? positrons : protons; }
};
/// A box of 68 pixels' height with the four colours; a lower one leaves out the protons. The other labs' box stands
/// where ZRN2_PART_COL puts it.
void colourLegend(const KNOP_FRAME &box, const TRACK_COLOURS &colours);
void ZRN2_PART_COL(const TRACK_COLOURS &colours);

/// A box of 95 pixels' height for the energies below which particles are not followed, and the energies in it; a lower
/// one leaves out the protons.
void energyLegend(const KNOP_FRAME &box);
void energyLegendValues(const KNOP_FRAME &box, double EEL, double EGL, double EPL);
