// Bremsstrahlung of electrons. Energies in MeV.
#pragma once
#include "constants/absorber.h"
#include "constants/brems_spectrum.h"

/// One electron of kinetic energy T and one element: everything about the spectrum that does not depend on the photon.
class BremsSpectrum {
public:
    BremsSpectrum(const Absorber::Atom &, double T);
    /// dsigma/dk for photons of energy k, in units of Z (Z + eta) / A per gram.
    double operator()(double k) const;

private:
    double unscreened(double k) const; // Born approximation, formula 3BN of Koch and Motz 1959
    double screened(double k) const;   // 3BS with Coulomb correction
    double elwert(double p, double E) const;
    Absorber::Atom atom;
    double T, E0, p0, beta0;
    double correction = 1; // of both analytic formulas
    BremsFit fit{};
};

struct RadiativeLoss {
    double photons;     // cross-section of photons above EBR, cm2/g
    double total, soft; // MeV cm2/g; soft: carried by photons below EBR
};
RadiativeLoss SBR(double T, double EBR, const Absorber &);

/// Radiative stopping power of positrons in units of that of electrons.
double positronRadiation(double T, double Z);
