// One substance as the formulas of the charged particles see it.
#pragma once
#include "constants/lepton.h"
#include "constants/masses.h"
#include <vector>

/// beta squared of a particle whose kinetic energy is tau masses.
inline double betaSquared(double tau) { return tau * (tau + 2) / ((tau + 1) * (tau + 1)); }

struct Absorber {
    struct Atom {
        double Z, A, share;       // share by weight
        double lnZ, coulomb, Z13; // ln Z, Coulomb correction f(Z), cube root of Z
        double I;                 // mean excitation energy, MeV
        int number() const { return int(Z + 0.1); }
    };

    std::vector<Atom> atoms;
    double RO; // density, g/cm3
    double ZA; // sum of share Z / A
    double Z;  // mean atomic number

    /// Parameters of the density effect (Sternheimer and Peierls 1971).
    struct DensityEffect {
        double C;      // 2 ln(plasma energy / mean excitation energy) - 1
        double X0, X1; // log10(beta gamma) where it begins, and where it reaches its asymptote
    } density;

    /// The substance nb, from 0, after CPM.
    Absorber(const Constants &, int nb);
};
