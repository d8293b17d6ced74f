/*
 * Draws the energy and then the polar angle of a radiated photon, and gives the same laws as
 * normalised functions. The kinetic energy T selects one of three spectra, and both MRD and
 * Radiator::spectrum switch at the same limits, so they agree. Energies and angles come from
 * rejection under an upper bound. PhotonDirections integrates the angular law over the sphere
 * once, in its constructor, and later only interpolates the factors.
 */
#include "physics/bremsstrahlung.h"
#include "physics/particle.h"
#include "shell/numerics/quadrature.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double m = electronMass;
/// Velocity of an electron of total energy gamma (in masses), damped by the nucleus it leaves (Elwert); g is 2 pi
/// Z/137.
double damped(double gamma, double g) {
    double beta = std::sqrt(std::max(gamma * gamma - 1, 1e-6)) / gamma;
    // Above 5 the exponential is below 0.0067, less than 1 %, and is left out.
    return g / beta > 5 ? beta : beta * (1 - std::exp(-g / beta));
}

} // namespace

Radiator::Radiator(double Z)
    : Z(Z)
    , elwert(0.04586 * Z)
    , cubeRoot(std::cbrt(Z))
    , thirdOfLog(std::log(Z) / 3)
    , fits(Z) {
    angular = PhotonAngles::screeningOf(Z);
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
        // Even steps in ln k give 1/k, and the fit decides what is kept. With T = 10 and EBR =
        // 0.1, logLowest is -4.605; a random number of 0.5 gives x = -2.303 and k = 1.
        do x = logLowest * random.RANDD(); // ln(k/T); as 1/k
        while (random.RANDD() * highest > constant - factor * std::exp(exponent * x));
        k = T * std::exp(x);
    }
    return {k, angle(T, k, random)};
}

/// k dsigma/dk of electrons below the fits.
auto Radiator::slowSpectrum(double T) const {
    double gamma = T / m + 1, before = std::sqrt(gamma * gamma - 1);
    return [=, g = elwert](double k) {
        // The floor keeps the speed above zero when the photon takes all of T. k must be above 0,
        // or before - after vanishes.
        double left = gamma - k / m, after = std::sqrt(std::max(left * left - 1, 1e-6));
        return std::log((before + after) / (before - after)) / damped(left, g);
    };
}

/// And above them.
auto Radiator::fastSpectrum(double T) const {
    double W = T + m, q = std::pow(Z / 137, 2);
    // The correction grows with T: 0.6 of it counts at 32 MeV, all of it from 52 MeV.
    double coulomb =
        std::min((T - 2) / 50, 1.0) * q * (1 / (1 + q) + 0.5 / (4 + q) + 0.333 / (9 + q) + 0.25 / (16 + q));
    // This one holds `this`, so it must not outlive the Radiator; the slow one copies what it
    // needs.
    return [=, this](double k) {
        double after = (W - k) / m;
        return screenedSpectrum(W / m, after, cubeRoot, thirdOfLog, coulomb) / damped(after, elwert);
    };
}

/// Draws k between EBR and T, where the spectrum falls with k.
static double drawPhoton(const auto &spectrum, double T, double EBR, Random &random) {
    // The value at EBR bounds the rejection. Were the spectrum higher at some k, photons there
    // would come out too rarely.
    double highest = spectrum(EBR), width = std::log(T / EBR);
    for (;;) {
        double k = EBR * std::exp(width * random.RANDD()); // as 1/k
        if (random.RANDD() * highest <= spectrum(k)) return k;
    }
}
// The spectra have deduced return types and must be defined before use; MRD, further up, reaches
// them through these functions.
double Radiator::slowPhoton(double T, double EBR, Random &random) const {
    return drawPhoton(slowSpectrum(T), T, EBR, random);
}
double Radiator::fastPhoton(double T, double EBR, Random &random) const {
    return drawPhoton(fastSpectrum(T), T, EBR, random);
}

void Radiator::spectrum(double T, double EBR, std::span<const double> k, std::span<double> photons) const {
    auto fill = [&](const auto &spectrum, double all) {
        for (std::size_t i = 0; i < k.size(); ++i) photons[i] = std::max(0., spectrum(k[i])) / all;
    };
    auto summed = [&](const auto &spectrum) {
        double width = std::log(T / EBR);
        fill(spectrum, width * DGAUSS(
                                   0, 1, [&](double x) { return spectrum(EBR * std::exp(width * x)); }, 0.003));
    };
    if (T < BremsFits::lowest) return summed(slowSpectrum(T));
    if (T > BremsFits::highest) return summed(fastSpectrum(T));
    BremsFit fit = fits.at(T);
    // The total is the fit's integral over ln k in closed form. With constant, factor and exponent
    // 1 and EBR/T = 0.01 it is 4.605 - 0.99 = 3.615.
    fill([&](double one) { return fit(one / T); },
         fit.constant * std::log(T / EBR) - fit.factor / fit.exponent * (1 - std::pow(EBR / T, fit.exponent)));
}

/// Polar cosine of the photon (Schiff; above 500 MeV an exponential in the angle's square).
double Radiator::angle(double T, double k, Random &random) const {
    double W = T + m, cosine;
    if (T > 500) {
        double mean = (0.775 - 0.25 * k / W) * m / W * std::log(1.957 * W);
        do cosine = 1 + 0.5 * mean * mean * std::log(random.RANDD());
        while (cosine < -1);
        return cosine;
    }
    PhotonAngles density(W, k, angular); // over 1/(1 + y)^2
    double farthest = 37.754 * W * W, part = farthest / (1 + farthest);
    // e + angular is the largest argument of the logarithm. Below e^-4 the term with logG + 4 is
    // nowhere positive, and the far end serves as the maximum; otherwise y = 1 does, where y/(1 +
    // y)^2 peaks. The factor 1.1 is a margin.
    double highest = 1.1 * (density.e + angular < 0.01832 ? density(farthest, 1 / ((1 + farthest) * (1 + farthest)))
                                                          : density(1, 0.25));
    for (;;) {
        double r = random.RANDD() * part, y = r / (1 - r);
        if (density(y, 1 / ((1 + y) * (1 + y))) < highest * random.RANDD()) continue;
        double t = 0.1255 * y / (W * W); // half the angle's square
        return 1 - t * (1 - t * (1 / 6. - t * (1 / 90. - t / 2520)));
    }
}

namespace {

constexpr double lowest = 0.001, highest = 1e4; // kinetic energies, MeV
constexpr int rows = 48, columns = 24;          // of the table of factors

/// The place of a value between the points of a table.
struct Place {
    // i is declared first because `part` needs it. It stops at points - 2, so that i + 1 exists,
    // and values outside the table take those of its edge.
    int i;
    double part;
    Place(double share, int points)
        : i(std::clamp(int(share * (points - 1)), 0, points - 2))
        , part(std::clamp(share * (points - 1) - i, 0., 1.)) {}
};

} // namespace

PhotonDirections::Ray::Ray(double W, double cosine) {
    double angle = std::acos(std::clamp(cosine, -1., 1.)), sine = std::sqrt(std::max(0., 1 - cosine * cosine));
    y = 3.8296 * W * W * angle * angle;
    F = 1 / ((1 + y) * (1 + y));
    // Angle over sine, with 0/0 avoided ahead and the growth towards the back held at `widest`; at
    // a right angle it is 1.57.
    width = angle < 0.01 ? 1 : angle < widest * sine ? angle / sine : widest;
}

/// Over the sphere, as an integral over y/(1 + y).
double PhotonDirections::sum(double W, double k) const {
    PhotonAngles density(W, k, screening);
    double farthest = 3.8296 * W * W * std::numbers::pi * std::numbers::pi;
    auto part = [&](double r) {
        double y = r / (1 - r), angle = std::sqrt(y / 3.8296) / W;
        // Ray's width times sine over angle: 1 until the cap is reached, less behind it. The solid
        // angle then becomes that of a plane, pi times the step in angle squared, and F is
        // absorbed by the step in r.
        double width = angle > 0 ? std::min(1., widest * std::sin(angle) / angle) : 1;
        return width * std::max(0., density(y, (1 - r) * (1 - r)));
    };
    return std::numbers::pi / (3.8296 * W * W) * DGAUSS(0, farthest / (1 + farthest), part, 1e-3);
}

PhotonDirections::PhotonDirections(double Z)
    : screening(PhotonAngles::screeningOf(Z)) {
    for (int i = 0; i < rows; ++i) {
        // Column 0 is a photon that takes all kinetic energy, the last one k = 0. Taking W * W out
        // leaves factors that vary slowly; factor() puts it back.
        double W = m + lowest * std::pow(highest / lowest, double(i) / (rows - 1));
        for (int j = 0; j < columns; ++j)
            factors.push_back(1 / (W * W * sum(W, W - m * std::pow(W / m, double(j) / (columns - 1)))));
    }
}

double PhotonDirections::factor(double W, double k) const {
    // Both places must mirror the constructor's grid. A kinetic energy of 1 MeV lies 3/7 along it,
    // at 20.14 of 47 steps: row 20, part 0.14.
    Place i(std::log((W - m) / lowest) / std::log(highest / lowest), rows);
    Place j(std::log((W - k) / m) / std::log(W / m), columns);
    const double *at = &factors[std::size_t(i.i * columns + j.i)];
    double low = at[0] + j.part * (at[1] - at[0]), high = at[columns] + j.part * (at[columns + 1] - at[columns]);
    return (low + i.part * (high - low)) * W * W;
}
