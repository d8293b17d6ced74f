// Frames of the track view and the legend of the particles' colours.
#pragma once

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
};
void ZRN2_PART_COL(const TRACK_COLOURS &colours);
