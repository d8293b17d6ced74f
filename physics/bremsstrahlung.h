// Bremsstrahlung photons of electrons and positrons: energy and polar angle.
#pragma once
#include "constants/brems_spectrum.h"
#include "shell/numerics/random.h"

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

private:
    double slowPhoton(double T, double EBR, Random &random) const;
    double fastPhoton(double T, double EBR, Random &random) const;
    double angle(double T, double k, Random &random) const;

    double Z, elwert, cubeRoot, thirdOfLog, angular;
    BremsFits fits;
};
