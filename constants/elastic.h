// Elastic scattering of electrons and positrons on atoms: screened Rutherford cross-section with Mott's correction.
#pragma once
#include "constants/absorber.h"
#include <array>
#include <span>

/// Moliere's screening parameter eta: the cross-section goes as 1 / (1 - cos + 2 eta)^2. T in MeV.
double screening(double T, double Z);

/// Strength of elastic scattering in units of Z^2: factor that fits the first moment to partial-wave calculations,
/// and the share of the atomic electrons.
double scatteringStrength(double T, double Z);

/// Elastic collisions per g/cm2 of a substance with (Z/A)eff ZA and mean atomic number Z (Moliere).
double elasticCollisions(double T, double ZA, double Z);

/// Ratio of Mott's cross-section to Rutherford's at 0, 15, 30, 45, 60, 75, 90, 120, 150 and 180 degrees.
std::array<double, 10> mottRatio(Lepton, double Z, double T);

/// The same less 1 as c[0] s + c[1] s^2 ... c[4] s^5 with s = sqrt(1 - cos + 2 eta); eta above 0.
std::array<double, 5> mottExpansion(Lepton, double Z, double T, double eta);

/// Elastic cross-section, cm2/g.
double SELAST(double T, const Absorber &, Lepton);

/// Transport moments: moments[l - 1] = integral of (1 - P_l(cos)) over the elastic cross-section, cm2/g.
void GL(double T, const Absorber &, Lepton, std::span<double> moments);
