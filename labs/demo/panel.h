// The texts around the track view: what is simulated, and how large the cylinder is.
#pragma once

struct Demo;

/// The values of the heading, each beside its label.
enum class Shown { substance, particle, energy, angles, way, electricField, magneticField };

void headingLabels(const Demo &lab);
void DEMO_WRT(const Demo &lab, Shown item);
/// Size of the cylinder, above and below the tracks.
void DEMO_WRITE_OK(const Demo &lab);
