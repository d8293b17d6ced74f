// The size of the cylinder that the particles cross.
#pragma once

class Matter;
struct Demo;

/// Free path of photons, or range of charged particles that never lose much at once: hardly one gets farther. It is
/// longer than the mean range of tables (1 MeV electrons in water: 0.52 cm, not 0.44).
double wayOf(const Matter &matter, int NP, double E, int NB);
/// DEMO_PROBEGI: a cylinder as long as the particles need: 4 free paths of photons, the range of charged particles.
void DEMO_PROBEGI(Demo &lab);
/// Gives the cylinder a new size. The start point keeps its share of length and radius.
void resize(Demo &lab, double DZ, double DR);
