// What the user of the DEMO lab chooses: the particles, the cylinder that they cross, and its fields.
#pragma once
#include "physics/zones.h"
#include "sources/beam.h"

struct DemoTask {
    BeamSource source{.NP0 = Particle::electron};
    ZoneGrid grid{.HOMEP = {0, 2}}; // one zone, of water at first
    bool FIELDS_ON = false;         // air or vacuum with an electric and a magnetic field
    Field field;
    std::array<double, 4> PROBEG{}; // free path of photons, ranges of the charged particles at E0, cm

    int num_sbs() const { return grid.HOMEP[1]; }
    double DZ() const { return grid.ZG[2]; } // length and radius of the cylinder, cm
    double DR() const { return grid.RG[2]; }
};
