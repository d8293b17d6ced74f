// Hard collisions of the current electron, positron or proton: which one happens, and its products in the current
// particle and the secondary slot, which first takes the place, weight and marks of the current particle.
#pragma once
#include "physics/electron_collisions.h"
#include "physics/transport.h"

/// Coefficients of an electron's or positron's hard collisions, cm2/g.
struct HardCoefficients {
    double ionisation = 0;
    double radiation = 0;
    double annihilation = 0;
    double ST() const { return ionisation + radiation + annihilation; }
};
/// Which of them happens; none where the particle is too slow for all.
enum class HardCollision { none, ionisation, radiation, annihilation };
HardCollision choose(const HardCoefficients &c, Random &random);

HardCoefficients SBE(const Transport &t, const Medium &medium, double E);
HardCoefficients SBP(const Transport &t, const Medium &medium, double E);

// The product named first is the current particle.
/// Electron: delta electron and scattered electron, or electron and bremsstrahlung photon.
void STE(Transport &t, const Medium &medium);
/// Positron: delta electron and positron, positron and bremsstrahlung photon, or the softer and the harder photon of an
/// annihilation in flight.
void STP(Transport &t, const Medium &medium);
/// Proton: delta electron and proton. The electron has no energy when EB is out of the proton's reach.
void STPROT(Transport &t);
/// A positron at rest: two photons of 0.511 MeV in opposite directions.
void ANNIHP(Transport &t);

// The single interactions, for labs that choose between them in their own way.
void carryOut(Transport &t, const Medium &medium, HardCollision collision);
void knockOn(Transport &t, const KnockOn &products, int projectile);
void radiate(Transport &t, const Medium &medium);
void annihilate(Transport &t);
