// What the user of the DEMO lab chooses: the particles, the cylinder that they cross, and its fields.
#pragma once
#include "labs/shared/substances.h"
#include "physics/zones.h"
#include "sources/beam.h"
#include <cmath>

struct DemoTask {
    BeamSource source{.NP0 = Particle::electron};
    ZoneGrid grid{.HOMEP = {0, 2}}; // one zone, of water at first
    bool FIELDS_ON = false;         // air or vacuum with an electric and a magnetic field
    Field field;
    std::array<double, 4> PROBEG{}; // free path of photons, ranges of the charged particles at E0, cm

    int num_sbs() const { return grid.HOMEP[1]; }
    double DZ() const { return grid.ZG[2]; } // length and radius of the cylinder, cm
    double DR() const { return grid.RG[2]; }
    /// No particle gets more energy than this in the electric field, MeV; 0 where the field gives it none or where it
    /// meets no matter.
    double highestEnergy() const {
        const auto &E = field.E; // MV/cm
        double gain = std::abs(E[2]) * DZ() + std::hypot(E[0], E[1]) * 2 * DR();
        return num_sbs() == vacuumNB || gain == 0 ? 0 : source.E0 + gain;
    }
};
