// The colours of doses: five palettes of 255 steps from zero to the largest dose.
#pragma once
#include <array>
#include <cstdint>

/// Entry 1 is zero, 255 the largest dose; entry 0 belongs to none.
using DosePalette = std::array<std::uint32_t, 256>;
constexpr int noDose = 1;
/// 1 grey, 2 ten bands, 3 blue, 4 red, 5 green: the last ones from white to black.
DosePalette dosePalette(int N_PAL);

/// Entry of a dose, by the one that has entry 255.
inline int doseColour(double dose, double DMAX_NORM) { return int(float(dose) / float(DMAX_NORM) * 254) + 1; }
/// Entry of a bound of the shown range, in %.
inline int rangeColour(int percent) { return int(float(percent) * 2.55f); }

/// The scale beside the pictures, with its lower left corner at (x, y).
void PHAN_GROPAL(const DosePalette &palette, int x, int y);
