// Energy loss of charged particles in collisions with atomic electrons, and the hard collisions among them, whose
// delta electron takes more than EB. Energies in MeV, losses in MeV cm2/g, cross-sections in cm2/g.
#pragma once
#include "constants/absorber.h"
#include <array>

struct CollisionLoss {
    double total, hard;
    double soft() const { return total - hard; }
};

/// Density-effect correction of a particle whose kinetic energy is tau masses.
double DENS(double tau, const Absorber::DensityEffect &);

/// Collision stopping power of electrons and of positrons (Berger and Seltzer 1964).
std::array<CollisionLoss, 2> CIONB(double T, double EB, const Absorber &);

/// Collision stopping power of muons, with shell correction below 1000 MeV and density effect from 70 MeV.
CollisionLoss CIONBMU(double T, double EB, const Absorber &);

/// Cross-sections per unit Z/A: delta electrons of electrons (Moller) and positrons (Bhabha), annihilation in flight.
double mollerCrossSection(double T, double EB);
double bhabhaCrossSection(double T, double EB);
double annihilationCrossSection(double T);

/// Protons and muons make delta electrons by the same formula.
struct HeavyParticle {
    double mass;
    double electronRatio; // (M / m + m / M) / 2 + 1 of the largest transfer of energy
    double lossFactor;    // MeV cm2/g
};
inline constexpr HeavyParticle protons{protonMass, 919.1, 0.153}, muons{muonMass, 104.39, 0.1535};

double deltaCrossSection(const HeavyParticle &, double T, double EB); // per unit Z/A
double deltaLoss(const HeavyParticle &, double T, double EB);         // per unit Z/A

/// Delta electrons of protons, per unit Z/A.
inline double CIONSP(double T, double EB) { return deltaCrossSection(protons, T, EB); }
