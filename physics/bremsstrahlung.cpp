#include "physics/bremsstrahlung.h"
#include "physics/particle.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double m = electronMass;
/// Velocity of an electron of total energy gamma (in masses), damped by the nucleus it leaves (Elwert); g is 2 pi
/// Z/137.
double damped(double gamma, double g) {
    double beta = std::sqrt(std::max(gamma * gamma - 1, 1e-6)) / gamma;
    return g / beta > 5 ? beta : beta * (1 - std::exp(-g / beta));
}

} // namespace

Radiator::Radiator(double Z)
    : Z(Z)
    , elwert(0.04586 * Z)
    , cubeRoot(std::cbrt(Z))
    , thirdOfLog(std::log(Z) / 3)
    , fits(Z) {
    angular = std::pow(0.00901 * std::cbrt(std::max(Z, 4.0)), 2);
}

RadiatedPhoton Radiator::MRD(double T, double EBR, Random &random) const {
    double k;
    if (T < BremsFits::lowest) {
        k = slowPhoton(T, EBR, random);
    } else if (T > BremsFits::highest) {
        k = fastPhoton(T, EBR, random);
    } else {
        auto [constant, factor, exponent] = fits.at(T);
        double logLowest = std::log(EBR / T), x;
        double highest = constant - factor * std::exp(exponent * logLowest);
        do x = logLowest * random.RANDD(); // ln(k/T); as 1/k
        while (random.RANDD() * highest > constant - factor * std::exp(exponent * x));
        k = T * std::exp(x);
    }
    return {k, angle(T, k, random)};
}

double Radiator::slowPhoton(double T, double EBR, Random &random) const {
    double gamma = T / m + 1, before = std::sqrt(gamma * gamma - 1);
    auto spectrum = [&](double k) { // k dsigma/dk
        double left = gamma - k / m, after = std::sqrt(std::max(left * left - 1, 1e-6));
        return std::log((before + after) / (before - after)) / damped(left, elwert);
    };
    double highest = spectrum(EBR), width = std::log(T / EBR);
    for (;;) {
        double k = EBR * std::exp(width * random.RANDD()); // as 1/k
        if (random.RANDD() * highest <= spectrum(k)) return k;
    }
}

double Radiator::fastPhoton(double T, double EBR, Random &random) const {
    double W = T + m, q = std::pow(Z / 137, 2);
    double coulomb =
        std::min((T - 2) / 50, 1.0) * q * (1 / (1 + q) + 0.5 / (4 + q) + 0.333 / (9 + q) + 0.25 / (16 + q));
    auto spectrum = [&](double k) {
        double after = (W - k) / m;
        return screenedSpectrum(W / m, after, cubeRoot, thirdOfLog, coulomb) / damped(after, elwert);
    };
    double highest = spectrum(EBR), width = std::log(T / EBR);
    for (;;) {
        double k = EBR * std::exp(width * random.RANDD()); // as 1/k
        if (random.RANDD() * highest <= spectrum(k)) return k;
    }
}

/// Polar cosine of the photon (Schiff; above 500 MeV an exponential in the angle's square).
double Radiator::angle(double T, double k, Random &random) const {
    double W = T + m, u = k / W, cosine;
    if (T > 500) {
        double mean = (0.775 - 0.25 * u) * m / W * std::log(1.957 * W);
        do cosine = 1 + 0.5 * mean * mean * std::log(random.RANDD());
        while (cosine < -1);
        return cosine;
    }
    double e = std::pow(0.2556 * u / (W - k), 2), f = (2 - u) * (2 - u), g = 1 + (1 - u) * (1 - u);
    double farthest = 37.754 * W * W, part = farthest / (1 + farthest);
    auto density = [&](double y, double F) { // over 1/(1 + y)^2, y the angle's square in units of (m/W)^2
        double logG = std::log(angular * F + e);
        return 4 * y * (1 - u) * F * (logG + 4) - f - logG * g;
    };
    double highest =
        1.1 * (e + angular < 0.01832 ? density(farthest, 1 / ((1 + farthest) * (1 + farthest))) : density(1, 0.25));
    for (;;) {
        double r = random.RANDD() * part, y = r / (1 - r);
        if (density(y, 1 / ((1 + y) * (1 + y))) < highest * random.RANDD()) continue;
        double t = 0.1255 * y / (W * W); // half the angle's square
        return 1 - t * (1 - t * (1 / 6. - t * (1 / 90. - t / 2520)));
    }
}
