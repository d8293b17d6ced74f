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

/// Moves a particle of kind NP and energy E from the direction w on S1 cm through a field. E1 is its energy at the end
/// but for the field's work. Integrates the equation of motion in up to three parts, each with a predictor and a
/// corrector.
StepEnd POLE_2(const Field &field, int NP, const Direction &w, double E, double E1, double S1);

/// Moves a particle from the direction w through a field without matter, so long that its momentum turns or changes by
/// 2 % of itself; one that an electric field has nearly stopped is turned back. `share` shortens the time.
StepEnd coast(const Field &field, int NP, const Direction &w, double E, double share = 1);

/// The way of a particle once round a magnetic field, cm.
double wayRound(const Field &field, const Particle &particle);

/// A path without scattering: straight, or along the curve of a field.
inline StepEnd fly(const auto &field, int NP, const Direction &w, double E, double E1, double S1) {
    if (field.kind) return POLE_2(field, NP, w, E, E1, S1);
    return {w, w.WX * S1, w.WY * S1, w.WZ * S1};
}

/// A path with scattering: two such pieces with the turn between them.
inline StepEnd RTES(const auto &field, int NP, const Direction &w, double E, double E1, double S1, const Bend &bend) {
    double before = bend.share * S1, middle = E + bend.share * (E1 - E);
    StepEnd a = fly(field, NP, w, E, middle, before);
    StepEnd b = fly(field, NP, bend.turn(a.direction), middle + a.work, E1 + a.work, S1 - before);
    return {b.direction, a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.work + b.work};
}
