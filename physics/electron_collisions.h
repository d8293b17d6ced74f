// Hard collisions of electrons and positrons with atomic electrons: energies and random numbers in, energies and
// cosines out. Energies are kinetic, in MeV; cosines are measured from the direction before the collision. The two
// products fly at opposite azimuths.
#pragma once
#include "shell/numerics/random.h"

/// What a projectile leaves behind when it knocks an electron out of an atom.
struct KnockOn {
    double delta;    // energy of the electron that was hit
    double rest;     // energy that the projectile keeps
    double cosDelta; // polar cosines of the two
    double cosProjectile;
};

/// Moller scattering of an electron of energy T with a delta electron of EB to T/2. Needs T > 2 EB.
KnockOn MION(double T, double EB, Random &random);

/// Bhabha scattering of a positron of energy T with a delta electron of EB to T. Needs T > EB.
KnockOn BHABHA(double T, double EB, Random &random);

/// Photons of a positron's annihilation, the softer one first.
struct PhotonPair {
    double soft, hard;
    double cosSoft, cosHard;
};

/// Annihilation in flight of a positron of energy T with an electron at rest (Heitler).
PhotonPair ANNIH(double T, Random &random);
