// Delta electrons from protons. Energies are kinetic, in MeV.
#pragma once
#include "physics/electron_collisions.h"

/// The most that a proton of energy E can give to an electron at rest.
double largestTransfer(double E);

/// A proton of energy E knocks on an electron of EB at least: free electrons, projectile of spin 1/2. When EB is out of
/// its reach nothing happens: delta = 0.
KnockOn IONP(double E, double EB, Random &random);
