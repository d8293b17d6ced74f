// Directions in space and the one way in which the transport turns them.
#pragma once
#include "shell/numerics/random.h"
#include <algorithm>
#include <cmath>
#include <numbers>

/// Direction cosines; Z is the axis of the layered cylinder.
struct Direction {
    double WX = 0, WY = 0, WZ = 1;
    Direction operator-() const { return {-WX, -WY, -WZ}; }
};

/// Sine and cosine of an azimuth about the old direction.
struct Azimuth {
    double SF, CF;
    Azimuth opposite() const { return {-SF, -CF}; }
};

/// Uniform azimuth. The series for half the angle, up to a right angle, are right to 1e-9; rejection in the unit disc
/// would need more random numbers, and a processor cannot foresee how many.
inline Azimuth drawAzimuth(Random &random) {
    double half = std::numbers::pi * (random.RANDD() - 0.5), x = half * half;
    auto series = [x](auto... terms) {
        double sum = 0;
        return ((sum = terms + x * sum), ...);
    };
    double sine = half * series(1 / 6227020800., -1 / 39916800., 1 / 362880., -1 / 5040., 1 / 120., -1 / 6., 1.);
    double cosine = series(-1 / 87178291200., 1 / 479001600., -1 / 3628800., 1 / 40320., -1 / 720., 1 / 24., -0.5, 1.);
    return {2 * sine * cosine, 1 - 2 * sine * sine};
}

/// The direction w turned by the polar cosine C and an azimuth.
inline Direction SDA(const Direction &w, double C, Azimuth a) {
    double sine = std::sqrt(std::max(1 - C * C, 0.)), across2 = 1 - w.WZ * w.WZ;
    if (across2 <= 1e-9) return {sine * a.CF, sine * a.SF, w.WZ > 0 ? C : -C}; // along the Z axis
    double k = sine * (1 / std::sqrt(across2)), CF = k * a.CF, SF = k * a.SF;
    return {C * w.WX + CF * w.WX * w.WZ - SF * w.WY, C * w.WY + CF * w.WY * w.WZ + SF * w.WX, C * w.WZ - CF * across2};
}

/// Every direction equally likely.
inline Direction drawIsotropic(Random &random) {
    double cosine = 1 - 2 * random.RANDD(), sine = std::sqrt(1 - cosine * cosine);
    Azimuth a = drawAzimuth(random);
    return {sine * a.CF, sine * a.SF, cosine};
}
