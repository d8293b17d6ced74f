#include "constants/muons.h"
#include "shell/numerics/quadrature.h"
#include <algorithm>
#include <cmath>

static constexpr double rootE = 1.6487; // square root of Euler's number
static constexpr double mu = muonMass, m = electronMass, mu2 = mu * mu;

MuonAbsorber::MuonAbsorber(const Absorber &a)
    : Z(a.Z)
    , A(a.Z / a.ZA)
    , Z13(std::cbrt(a.Z))
    , nucleus(1.54 * std::pow(A, 0.27))
    , B(Z < 2 ? 202.4 : 182.7)
    , B1(Z < 2 ? 446 : 1429)
    , brems(4.35e-8 * a.ZA)
    , pair(3.24e-6 * Z * (Z + 1) / A)
    , nuclear(std::floor(A) / A) {}

double WR1_MU(double photon, double E, const MuonAbsorber &a) {
    double v = photon / E, delta = mu2 * v / (2 * E * (1 - v));
    double b = a.B / a.Z13, b1 = a.B1 / (a.Z13 * a.Z13);
    double onNucleus = b * (mu + delta * (a.nucleus * rootE - 2)) / (a.nucleus * (m + delta * rootE * b));
    double onElectrons = 1;
    if (photon < E / (1 + mu2 / (2 * m * E)))
        onElectrons = b1 * mu / ((1 + delta * mu / (m * m * rootE)) * (m + delta * rootE * b1));
    double screened = a.Z * std::log(std::max(1.0, onNucleus)) + std::log(std::max(1.0, onElectrons));
    return (1 - v + 0.75 * v * v) / photon * screened;
}

double WP1_MU(double v, double E, const MuonAbsorber &a) {
    double left = 1 - v, threshold = 4 * m / (v * E), recoil = 6 * mu2 / (E * E * left);
    if (threshold >= 1 || recoil >= 1) return 0;
    double highest = (1 - recoil) * std::sqrt(1 - threshold); // asymmetry rho of the pair's energies
    double beta = v * v / (2 * left), radiation = 189 / a.Z13;
    double field = 2 * m * rootE * radiation / (v * E);

    auto asymmetry = [&](double rho2) {
        double rest = 1 - rho2, xi = mu2 * v * v / (4 * m * m) * rest / left;
        double Ye = (5 - rho2 + 4 * beta * (1 + rho2)) /
                    (2 * (1 + 3 * beta) * std::log(3 + 1 / xi) - rho2 - 2 * beta * (2 - rho2));
        double Ym =
            (4 + rho2 + 3 * beta * (1 + rho2)) / ((1 + rho2) * (1.5 + 2 * beta) * std::log(3 + xi) + 1 - 1.5 * rho2);
        double ye = (1 + xi) * (1 + Ye), ym = (1 + xi) * (1 + Ym), size = 1.5 * m / mu * a.Z13;
        double Le =
            std::log(radiation * std::sqrt(ye) / (1 + field * ye / rest)) - 0.5 * std::log(1 + size * size * ye);
        double Lm = std::log(radiation / (size * (1 + field * ym / rest)));
        double electrons =
            ((2 + rho2) * (1 + beta) + xi * (3 + rho2)) * std::log(1 + 1 / xi) + (rest - beta) / (1 + xi) - (3 + rho2);
        double muon = ((1 + rho2) * (1 + 1.5 * beta) - (1 + 2 * beta) * rest / xi) * std::log(1 + xi) +
                      xi * (rest - beta) / (1 + xi) + (1 + 2 * beta) * rest;
        return std::max(0.0, electrons * Le) + m * m / mu2 * std::max(0.0, muon * Lm);
    };
    // Most pairs near the highest asymmetry: ln(1 - rho) spreads them evenly.
    double sum = 0, lowest = std::log(1 - highest);
    for (auto [node, weight] : gaussRule) {
        double rest = std::exp(lowest * (1 - node)), rho = 1 - rest;
        sum -= weight * lowest * rest * asymmetry(rho * rho);
    }
    return left / v * sum / 3;
}

double WNU1_MU(double v, double E, const MuonAbsorber &a) {
    double e = E * v / 1000, s; // GeV; cross-section of photons on a nucleon, microbarn
    if (e > 4)
        s = 114.3 + 1.647 * std::pow(std::log(0.0213 * e), 2);
    else if (e > 1.19)
        s = 177 + e * (-26.014 + 3.225 * e);
    else if (e > 0.51)
        s = -1050599.94813429 +
            e * (10741995.1481692 +
                 e * (-47293201.9557926 +
                      e * (117095665.173985 +
                           e * (-178339179.187715 +
                                e * (171137450.09363 +
                                     e * (-101098633.995383 + e * (33635015.7487181 + e * (-4828297.20212324))))))));
    else
        s = -739.0998114 +
            e * (46225.03493 +
                 e * (-715209.5464 + e * (4675036.679 + e * (-14528654.85 + e * (21391921.76 + e * (-12045604.93))))));
    double x = 0.00282 * s * a.Z13, G = 0.75 * 3 / (x * x * x) * (x * x / 2 - 1 + std::exp(-x) * (1 + x));
    double t = mu2 * 1e-6 * v * v / (1 - v), kappa = 1 - 2 / v + 2 / (v * v), q = (1 - v) / (v * v),
           r = 0.54 / (t + 0.54);
    double bracket = (kappa * std::log(1 + 0.54 / t) - kappa * r - 2 * q) * G +
                     (kappa * std::log(1 + 1.8 / t) - 2 * q) / 4 + q / 2 * (r * G + 0.45 / t * std::log(1 + t / 1.8));
    return std::max(0.0, s * 7e-10 * v * bracket);
}

/// Integral of f over [low, high], in decades where the range is wider than two of them.
template <class F> static double byDecades(double low, double high, F f, Subdivision narrow) {
    int decades = int(std::log10(high / low));
    if (decades < 2) return DGAUSS(low, high, f, 0.01, narrow);
    double sum = 0;
    for (; decades > 0; --decades, low *= 10) sum += DGAUSS(low, 10 * low, f, 0.01);
    return sum + DGAUSS(low, high, f, 0.01);
}

MuonRadiation muonRadiation(double T, double EBR, double EBPAR_MU, const MuonAbsorber &a) {
    MuonRadiation r;
    double E = T + mu;
    if (T > 100) {
        auto events = [&](double k) { return WR1_MU(k, E, a); };
        auto energy = [&](double k) { return k * events(k); };
        r.brems.total = r.brems.soft = a.brems * DGAUSS(0.001, T, energy, 0.01);
        if (T > EBR) {
            r.brems.events = a.brems * DGAUSS(EBR, T, events, 0.01, Subdivision::geometric);
            r.brems.soft = EBR > 0.001 ? a.brems * DGAUSS(0.001, EBR, energy, 0.01) : 0;
        }
    }
    if (T > 150) {
        auto events = [&](double v) { return WNU1_MU(v, E, a); };
        auto energy = [&](double v) { return v * events(v); };
        r.nuclear.events = a.nuclear * byDecades(144 / E, T / E, events, Subdivision::geometric);
        r.nuclear.total = a.nuclear * E * byDecades(144 / E, T / E, energy, Subdivision::equal);
    }
    if (T > 1000) {
        auto events = [&](double v) { return WP1_MU(v, E, a); };
        auto energy = [&](double v) { return v * events(v); };
        double lowest = 4 * m / E, cut = EBPAR_MU / E, highest = (E - 130.649 * a.Z13) / E;
        r.pair.total = r.pair.soft = a.pair * E * byDecades(lowest, highest, energy, Subdivision::equal);
        if (highest > cut) {
            r.pair.events = a.pair * byDecades(cut, highest, events, Subdivision::geometric);
            r.pair.soft = cut > lowest ? a.pair * E * DGAUSS(lowest, cut, energy, 0.01) : 0;
        }
    }
    return r;
}
