// What particles leave in air: the dose behind a barrier.
#pragma once
#include "scoring/bins.h"

inline constexpr double airDensity = 0.00129; // g/cm3

/// Mass energy-absorption coefficient of air, cm2/g. Beyond its table the end values hold, here and below.
double MUEN_AIR(double E);
/// Mass attenuation coefficient without coherent scattering.
double MU_AIR(double E);
/// Energy that a particle of kind NP leaves on `way` g/cm2 of air, at most all of it, MeV.
double leftInAir(int NP, double E, double way);

/// Cuts a straight way from (X, Y) over (DX, DY) at rings and calls share(ring, part) with the part of its length in
/// each. What lies outside all rings counts nowhere.
template <class Share> void shareAmongRings(const Bins &FR, double X, double Y, double DX, double DY, Share share) {
    double start = std::sqrt(X * X + Y * Y), end = std::sqrt((X + DX) * (X + DX) + (Y + DY) * (Y + DY));
    constexpr double behind = 1e-6; // cm; a flight to a cylinder ends a little behind it
    const double furthest = std::max(start, end), D2 = DX * DX + DY * DY, P = X * DX + Y * DY;
    if (D2 < 1e-20) {
        if (const int ring = FR.find(std::min(end, FR.last())); ring >= 0 && end <= FR.last() + behind) share(ring, 1.);
        return;
    }
    auto inside = [&](double R) { // part of the way within a circle
        double root = P * P - D2 * (start * start - R * R);
        if (root <= 0) return 0.;
        root = std::sqrt(root);
        return std::clamp((root - P) / D2, 0., 1.) - std::clamp((-root - P) / D2, 0., 1.);
    };
    const double nearest = P >= 0 ? start : P <= -D2 ? end : 0;            // to the axis; 0 if it lies on the way
    double within = furthest > FR.last() + behind ? inside(FR.last()) : 1; // the ring's outer bound
    for (int ring = FR.closest(furthest); ring >= 0 && within > 0; --ring) {
        double further = nearest < FR.from(ring) ? inside(FR.from(ring)) : 0;
        if (within > further) share(ring, within - further);
        within = further;
    }
}
