// Fluctuation of the energy that a charged particle loses along a step.
#pragma once
#include "shell/numerics/random.h"

/// Samples how far the loss of a step lies from its mean, in units of the highest energy W that a single soft collision
/// can take (the delta-electron threshold, for slow protons the largest possible transfer). x is the step's straggling
/// parameter, xi/W of Landau's theory. Quantiles of the distributions of Landau (up to 0.1) and Vavilov; E, the
/// particle's energy in MeV, chooses a small correction.
double ELOSS(double x, int NP, double E, Random &random);
