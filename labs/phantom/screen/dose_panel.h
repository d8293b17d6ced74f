// The results beside the dose pictures: a column of numbers, the kind of irradiation above, the settings below.
#pragma once
#include "labs/phantom/screen/dose_plane.h"
#include "labs/phantom/results/shown_doses.h"

/// What the user has chosen for the pictures of both planes.
struct DoseSettings {
    int N_PAL = 1;
    bool byLayer = false;             // the largest dose of the layer, not of the detector, is the measure
    bool K_RECT = true;               // the dose is also given for a rectangle around the picked point
    int N_RECT = 0;                   // of so many cells on each side of it
    int MIN_RNGD = 1, MAX_RNGD = 100; // doses that are shown, %
    int N_AREA = 1;                   // the region whose dose is given
    std::array<int, Regions::NAREA_MAX> COL_AREA{};
};

/// A point of the map that the user has clicked.
struct PickedPoint {
    int i, j;     // its cell
    double x, y;  // mm
    ui::Point at; // pixel
};

/// Cells from (i1, j1) to (i2, j2).
struct CellRange {
    int i1, j1, i2, j2;
    int count() const { return (i2 - i1 + 1) * (j2 - j1 + 1); }
};
/// The rectangle around a cell, as far as it lies in the detector.
CellRange rectangleAround(const DoseLayer &layer, int i, int j, int N_RECT);

/// The cell, from 1, that holds a place on an axis with so many of them; the far end belongs to the last one.
inline int cellAt(double place, double length, int cells) { return std::min(int(place / length * cells) + 1, cells); }

void PHAN_WRITE(const ShownDoses &shown, const DosePlane &plane, const DoseSettings &settings,
                const std::optional<PickedPoint> &picked);
