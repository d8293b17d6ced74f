// The size of the cylinder that the particles cross.
#pragma once

struct Demo;

/// DEMO_PROBEGI: a cylinder as long as the particles need: 4 free paths of photons, the range of charged particles.
void DEMO_PROBEGI(Demo &lab);
/// Gives the cylinder a new size. The start point keeps its share of length and radius.
void resize(Demo &lab, double DZ, double DR);
