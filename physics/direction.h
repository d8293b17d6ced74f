// Directions in space and the one way in which the transport turns them.
#pragma once
#include "shell/numerics/random.h"
#include <algorithm>
#include <cmath>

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

/// Uniform azimuth by von Neumann's rejection: no sine, no cosine, 1.27 pairs of random numbers.
inline Azimuth drawAzimuth(Random &random) {
    double u, v, square;
    do {
        random.RAND2(v, u);
        u = 2 * u - 1;
        square = u * u + v * v;
    } while (square >= 1 || square == 0);
    double inverse = 1 / square;
    return {2 * u * v * inverse, (u * u - v * v) * inverse};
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

/// Fisher's distribution on the sphere, exp(k cos theta), with the mean cosine exp(-turned).
inline double drawTurn(double turned, Random &random) {
    double mean = std::exp(-turned), k = mean * (3 - mean * mean) / std::max(1 - mean * mean, 1e-12);
    double r = random.RANDD(), cosine = k > 1e-3 ? 1 + std::log(r + (1 - r) * std::exp(-2 * k)) / k : 2 * r - 1;
    return std::clamp(cosine, -1., 1.);
}
