// What photons leave in the mean on a way through matter, for labs that score it instead of single collisions.
#pragma once
#include "physics/energy_table.h"

struct Constants;
struct Medium;

/// By photon energy, cm2/g: the share of it that the collisions of the transport give to charged particles, less what
/// these radiate. X-rays, scattered and radiated photons fly on and leave their own. Published coefficients would not
/// do: they share out the energy a little differently.
EnergyTable meanAbsorption(const Medium &medium, const Constants &constants);
