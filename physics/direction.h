// Directions in space and the one way in which the transport turns them.
#pragma once
#include "shell/numerics/random.h"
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

/// A direction with two others at right angles to it; polar angles and azimuths are counted in it.
struct Frame {
    explicit Frame(const Direction &w)
        : w(w) {
        double q = 1 - w.WZ * w.WZ;
        if (q <= 1e-9) { // along the Z axis
            this->w = {0, 0, w.WZ > 0 ? 1. : -1.};
            e1 = {1, 0, 0}, e2 = {0, 1, 0};
        } else {
            double k = 1 / std::sqrt(q);
            e1 = {w.WX * w.WZ * k, w.WY * w.WZ * k, -q * k}, e2 = {-w.WY * k, w.WX * k, 0};
        }
    }
    Direction operator()(double ahead, double first, double second) const {
        return {ahead * w.WX + first * e1.WX + second * e2.WX, ahead * w.WY + first * e1.WY + second * e2.WY,
                ahead * w.WZ + first * e1.WZ};
    }

    Direction w, e1, e2;
};

/// The direction w turned by the polar cosine C and an azimuth.
inline Direction SDA(const Direction &w, double C, Azimuth a) {
    if (C > 0.99999999) return w;
    if (C < -0.99999999) return -w;
    double sine = std::sqrt(1 - C * C);
    return Frame(w)(C, sine * a.CF, sine * a.SF);
}

/// Every direction equally likely.
inline Direction drawIsotropic(Random &random) {
    double cosine = 1 - 2 * random.RANDD(), sine = std::sqrt(1 - cosine * cosine);
    Azimuth a = drawAzimuth(random);
    return {sine * a.CF, sine * a.SF, cosine};
}
