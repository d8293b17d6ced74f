// The constants of a run's substances as the steps read them: what one step needs of one energy lies together.
// Built once after the constants file is loaded; `Constants` stays the source of everything else.
#pragma once
#include "constants/tables.h"
#include "physics/bremsstrahlung.h"
#include "physics/charged_tables.h"
#include "physics/energy_index.h"
#include "physics/particle.h"
#include "physics/photoabsorption.h"
#include <vector>

/// One interval of the photon tables: each coefficient is value + slope * (E - from).
struct alignas(64) PhotonRow {
    double from;
    double SFO, SFOslope, SKOMP, SKOMPslope, SPAIR, SPAIRslope;
};

/// One substance of the constants file.
struct Medium {
    int NB = 0;
    bool vacuum = true;
    double RO = 0;     // density, g/cm3
    double volume = 0; // of a gram, cm3
    double Z = 0;      // mean atomic number

    ChargedTable electron, positron, proton;
    const ChargedTable &charged(int NP) const {
        return NP == Particle::electron ? electron : NP == Particle::positron ? positron : proton;
    }
    Radiator radiator;
    std::vector<PhotonRow> photon;
    EnergyIndex photonIndex;
    std::vector<AbsorbingElement> elements;

    EnergyTable meanAbsorption; // what photons leave on their way (mean_absorption.h), cm2/g
};

class Matter {
public:
    explicit Matter(const Constants &constants);
    Matter(Constants &&) = delete; // it keeps a reference

    const Medium &operator[](int NB) const { return media[std::size_t(NB)]; } // 1 to 25; 0 is nothing

    const Constants &constants;
    double EB, EBR;        // thresholds of hard collisions: delta electrons, bremsstrahlung
    double EMIN, EMAX;     // ends of the charged particles' energy grid
    EnergyIndex gridIndex; // intervals of that grid, the same for all substances and kinds

private:
    std::vector<Medium> media;
};
