#include "physics/bremsstrahlung.h"
#include "physics/particle.h"
#include "shell/numerics/interpolation.h"
#include "tables/brems_fit.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr double m = electronMass;
constexpr std::array fitZ{4.0, 13.0, 26.0, 36.0, 42.0, 60.0, 74.0, 82.0};
constexpr std::array fitEnergy{0.025, 0.05, 0.075, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.8, 1.0,
                               1.2,   1.4,  1.6,   1.8, 2.0, 5.0, 10., 15., 20., 25., 30.};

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
    , cubeRoot(std::pow(Z, -0.333))
    , thirdOfLog(0.333 * std::log(Z)) {
    double inside = std::max(Z, fitZ.front());
    angular = std::pow(0.00901 * std::cbrt(inside), 2);
    // Above the last atomic number the last two rows go on in a straight line.
    std::size_t row = *INDECS(std::min(inside, fitZ.back()), fitZ);
    double part = (inside - fitZ[row]) / (fitZ[row + 1] - fitZ[row]);
    for (std::size_t i = 0; i < fits.size(); ++i) {
        auto value = [&](std::size_t group) {
            double low = tables::brems_fit[8 * group + row][i], high = tables::brems_fit[8 * group + row + 1][i];
            return low + part * (high - low);
        };
        fits[i] = {.A = value(1), .B = value(2), .C = value(0)};
    }
}

Radiator::Fit Radiator::fit(double T) const {
    std::size_t i = *INDECS(T, fitEnergy);
    double part = (T - fitEnergy[i]) / (fitEnergy[i + 1] - fitEnergy[i]);
    const Fit &low = fits[i], &high = fits[i + 1];
    return {low.A + part * (high.A - low.A), low.B + part * (high.B - low.B), low.C + part * (high.C - low.C)};
}

RadiatedPhoton Radiator::MRD(double T, double EBR, Random &random) const {
    double k;
    if (T < fitEnergy.front()) {
        k = slowPhoton(T, EBR, random);
    } else if (T > fitEnergy.back()) {
        k = fastPhoton(T, EBR, random);
    } else {
        auto [A, B, C] = fit(T);
        double logLowest = std::log(EBR / T), x;
        double highest = C - A * std::exp(B * logLowest);
        do x = logLowest * random.RANDD(); // ln(k/T); as 1/k
        while (random.RANDD() * highest > C - A * std::exp(B * x));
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
    auto spectrum = [&](double k) { return screened(W, k / W, coulomb) / damped((W - k) / m, elwert); };
    double highest = spectrum(EBR), width = std::log(T / EBR);
    for (;;) {
        double k = EBR * std::exp(width * random.RANDD()); // as 1/k
        if (random.RANDD() * highest <= spectrum(k)) return k;
    }
}

/// k dsigma/dk of Bethe and Heitler for the photon's share u of the total energy W.
double Radiator::screened(double W, double u, double coulomb) const {
    double v = 1 - u, gamma = 51.1 * u * cubeRoot / (W * v); // gamma: 0 is complete screening
    double e = v * v + 1, f = 0.6667 * v;
    if (gamma <= 2) {
        double delta = 1.36 * gamma, phi1, phi2;
        if (delta < 1) {
            phi1 = 20.867 - delta * (3.242 - 0.625 * delta);
            phi2 = 20.209 - delta * (1.93 + 0.086 * delta);
        } else {
            phi1 = phi2 = 21.12 - 4.184 * std::log(delta + 0.952);
        }
        return e * (phi1 / 4 - thirdOfLog - coulomb) - f * (phi2 / 4 - thirdOfLog - coulomb);
    }
    double rest = gamma > 15 ? 0 : (0.51 - 0.12 * std::log(gamma)) / gamma;
    return (e - f) * (std::log(3.914 * W * v / u) - 0.5 - rest - coulomb);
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
