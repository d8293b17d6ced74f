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

/// phi1/4 - ln(Z)/3 and phi2/4 - ln(Z)/3 of Bethe and Heitler, less the Coulomb correction: how the atom's electrons
/// screen its nucleus. `momentum` is E0 E/k, with the energies of both leptons and the photon in electron masses.
struct ScreenedTerms {
    double first, second;
    ScreenedTerms(double momentum, double cubeRootZ, double thirdOfLogZ, double coulomb) {
        double gamma = 100 / (momentum * cubeRootZ); // 0 is complete screening
        if (gamma >= 2) {
            double rest = gamma < 15 ? (0.51 - 0.12 * std::log(gamma)) / gamma : 0;
            first = second = std::log(2 * momentum) - 0.5 - rest - coulomb;
            return;
        }
        double delta = 1.36 * gamma, phi1, phi2;
        if (delta < 1) {
            phi1 = 20.867 - delta * (3.242 - 0.625 * delta);
            phi2 = 20.209 - delta * (1.93 + 0.086 * delta);
        } else {
            phi1 = phi2 = 21.12 - 4.184 * std::log(delta + 0.952);
        }
        first = phi1 / 4 - thirdOfLogZ - coulomb, second = phi2 / 4 - thirdOfLogZ - coulomb;
    }
};

/// k dsigma/dk in units of 4 alpha re^2 Z^2 for high energies: Bethe and Heitler with screening and Coulomb correction.
/// E0, E: total energy of the electron before and after, in masses.
inline double screenedSpectrum(double E0, double E, double cubeRootZ, double thirdOfLogZ, double coulomb) {
    double v = E / E0;
    ScreenedTerms terms(E0 * E / (E0 - E), cubeRootZ, thirdOfLogZ, coulomb);
    return (1 + v * v) * terms.first - 2 / 3. * v * terms.second;
}
