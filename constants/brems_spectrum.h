// Photon spectra of bremsstrahlung that the constants and the transport share.
#pragma once
#include <array>
#include <cmath>

/// Scaled cross-section of photons that take the share x of the electron's kinetic energy, from 0.025 to 30 MeV:
/// chi = (beta^2 / Z^2) k dsigma/dk = constant - factor x^exponent, millibarn.
struct BremsFit {
    double constant, factor, exponent;
    double operator()(double x) const { return constant - factor * std::pow(x, exponent); }
};

/// The fits of one atomic number; below 4 that of 4 holds, above 82 they go on in a straight line.
class BremsFits {
public:
    static constexpr double lowest = 0.025, highest = 30; // MeV
    explicit BremsFits(double Z);
    BremsFit at(double T) const;

private:
    std::array<BremsFit, 22> fits; // at the energies of the table
};

/// k dsigma/dk in units of 4 alpha re^2 Z^2 for high energies: Bethe and Heitler with screening and Coulomb correction.
/// E0, E: total energy of the electron before and after, in masses.
inline double screenedSpectrum(double E0, double E, double cubeRootZ, double thirdOfLogZ, double coulomb) {
    double k = E0 - E, v = E / E0, gamma = 100 * k / (E0 * E * cubeRootZ); // gamma: 0 is complete screening
    double e = 1 + v * v, f = 2 / 3. * v;
    if (gamma >= 2) {
        double rest = gamma < 15 ? (0.51 - 0.12 * std::log(gamma)) / gamma : 0;
        return (e - f) * (std::log(2 * E0 * E / k) - 0.5 - rest - coulomb);
    }
    double delta = 1.36 * gamma, phi1, phi2;
    if (delta < 1) {
        phi1 = 20.867 - delta * (3.242 - 0.625 * delta);
        phi2 = 20.209 - delta * (1.93 + 0.086 * delta);
    } else {
        phi1 = phi2 = 21.12 - 4.184 * std::log(delta + 0.952);
    }
    return e * (phi1 / 4 - thirdOfLogZ - coulomb) - f * (phi2 / 4 - thirdOfLogZ - coulomb);
}
