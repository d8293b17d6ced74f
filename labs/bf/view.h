// The picture of the calculation on the left: source, barrier or medium, detector, and the tracks of photons.
#pragma once

struct Bf;
struct BfDepth;

void layOut(Bf &lab);
/// The empty picture with its scale; the semi-infinite medium has all its planes at once.
void drawGeometry(Bf &lab);
/// The barrier that ends at this depth with the detector behind it: the one for photons that were not scattered, or the
/// one that counts the scattered ones.
enum class Detector { unscattered, scattered };
void drawBarrier(Bf &lab, const BfDepth &depth, Detector detector);
