// Charged particles in the uniform electric and magnetic fields of a zone.
#pragma once
#include "physics/displacement.h"
#include "physics/particle.h"
#include "physics/zones.h"

/// Charge in units of the positron's.
inline double charge(int NP) { return NP == Particle::electron ? -1 : 1; }
inline double massOf(int NP) { return NP == Particle::proton ? protonMass : electronMass; }

/// The longest step in cm whose momentum changes by the share `most` at the utmost.
double fieldStepLimit(const Field &field, const Particle &particle, double most);

struct FieldStep : StepEnd {
    double work; // energy that the electric field gives the particle, MeV
};

/// Moves a particle S1 cm through a field. E1 is its energy at the end but for the field's work, CA the cosine of the
/// step's multiple scattering; in vacuum E1 = E and CA = 1. Integrates the equation of motion in up to three parts,
/// each with a predictor and a corrector.
FieldStep POLE_2(const Field &field, const Particle &start, double E1, double CA, double S1, Random &random);
