// Deflection of a charged particle by the many elastic collisions of one step.
//
// The mean number of collisions in the step, Omega, chooses the model:
//   below 0.2     none, or one collision with a screened nucleus
//   up to 18      plural scattering (Keil, Zeitler and Zinn); protons up to 20
//   above         Goudsmit and Saunderson's distribution, tabulated for the longest step of each energy, scaled to
//   steps
//                 of at least half that length (electrons and positrons between the table's energies)
//   otherwise     Moliere's theory
#pragma once
#include "physics/charged_tables.h"
#include "shell/numerics/random.h"

/// Cosine of the deflection after S g/cm2 for an electron or positron of energy E and squared velocity beta2, whose
/// place in the table is `at`.
double MULTSCAT(const ChargedTable &table, ChargedPoint at, double E, double S, double turned, Random &random);

/// The same for a proton.
double ANGMP(const ChargedTable &table, double E, double S, Random &random);
