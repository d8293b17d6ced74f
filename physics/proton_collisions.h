// Delta electrons from protons. Energies are kinetic, in MeV.
#pragma once
#include "constants/masses.h"
#include "physics/electron_collisions.h"

/// The most that a proton of energy E, or another heavy particle of mass M, can give to an electron at rest.
double largestTransfer(double E, double M = protonMass);

/// A proton of energy E knocks on an electron of EB at least: free electrons, projectile of spin 1/2. When EB is out of
/// its reach nothing happens: delta = 0.
KnockOn IONP(double E, double EB, Random &random, double M = protonMass);
