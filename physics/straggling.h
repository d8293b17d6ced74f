// Fluctuation of the energy that a charged particle loses along a step.
#pragma once
#include "shell/numerics/random.h"

/// Samples how far the loss of a step lies from its mean, in units of the highest energy W that a single soft collision
/// can take (the delta-electron threshold, for slow protons the largest possible transfer). x is the step's straggling
/// parameter, xi/W of Landau's theory; mean the mean loss in the same units. Quantiles of the distributions of Landau
/// (up to 0.1) and Vavilov, balanced: the mean of the samples is 0. They are drawn together where a step would else
/// gain energy. E, the particle's energy in MeV, widens those of slow protons a little.
double ELOSS(double x, double mean, int NP, double E, Random &random);
