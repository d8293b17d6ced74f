// Bremsstrahlung photons of electrons and positrons: energy and polar angle.
#pragma once
#include "constants/brems_spectrum.h"
#include "shell/numerics/random.h"
#include <algorithm>
#include <span>
#include <vector>

struct RadiatedPhoton {
    double k;  // energy, MeV
    double CK; // polar cosine, from the particle's direction
};

/// A substance as a target for bremsstrahlung; only its mean atomic number counts.
class Radiator {
public:
    explicit Radiator(double Z = 1);

    /// The photon that an electron or positron of energy T (MeV, above EBR) emits, of EBR at least.
    ///   0.025 to 30 MeV  fit to the cross-sections of Seltzer and Berger
    ///   below            Bethe and Heitler without screening, with Elwert's factor
    ///   above            Bethe and Heitler with screening and Coulomb correction
    RadiatedPhoton MRD(double T, double EBR, Random &random) const;
    /// How many photons these are at each of the energies k, per unit of ln k; all from EBR to T together are one.
    void spectrum(double T, double EBR, std::span<const double> k, std::span<double> photons) const;

private:
    auto slowSpectrum(double T) const;
    auto fastSpectrum(double T) const;
    double slowPhoton(double T, double EBR, Random &random) const;
    double fastPhoton(double T, double EBR, Random &random) const;
    double angle(double T, double k, Random &random) const;

    double Z, elwert, cubeRoot, thirdOfLog, angular;
    BremsFits fits;
};

/// How the photons of one energy k share the directions around an electron of total energy W (Schiff), up to a factor.
/// y is the square of their angle, in units of about (m/W)^2.
struct PhotonAngles {
    double left, f, g, e, screening;

    PhotonAngles(double W, double k, double screening)
        : left(1 - k / W)
        , f((1 + left) * (1 + left))
        , g(1 + left * left)
        , e(std::pow(0.2556 * k / (W * (W - k)), 2))
        , screening(screening) {}
    static double screeningOf(double Z) { return std::pow(0.00901 * std::cbrt(std::max(Z, 4.0)), 2); }

    /// Over F = 1/(1 + y)^2.
    double operator()(double y, double F) const {
        double logG = std::log(screening * F + e);
        return 4 * y * left * F * (logG + 4) - f - logG * g;
    }
};

/// The same law per steradian, for a substance of mean atomic number Z: what a detector in a given direction sees.
class PhotonDirections {
public:
    explicit PhotonDirections(double Z);

    /// What depends on the direction alone. The law was made for small angles, as on a plane. On the sphere there is
    /// less room at large ones, and more photons a steradian: up to `widest` times as many.
    static constexpr double widest = 5;
    struct Ray {
        double y, F, width;
        Ray(double W, double cosine);
    };
    /// The factor that makes the sum over the sphere one.
    double factor(double W, double k) const;
    const double screening;

private:
    double sum(double W, double k) const;
    std::vector<double> factors; // over the logarithms of the kinetic energy and of what the photon leaves of W
};
