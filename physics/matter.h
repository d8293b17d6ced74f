// The constants of a run's substances as the steps read them: what one step needs of one energy lies together.
// Built once after the constants file is loaded; `Constants` stays the source of everything else.
#pragma once
#include "constants/tables.h"
#include "physics/energy_index.h"
#include "physics/photoabsorption.h"
#include <vector>

/// One point of the energy grid of a charged particle: one cache line. Lengths in g/cm2.
struct alignas(64) ChargedRow {
    double E;          // MeV
    double Rn;         // residual range
    double way;        // mean number of hard collisions left down to the lowest energy
    double dsRn;       // longest scattering step as a share of Rn (electrons and positrons)
    double collisions; // OM0: elastic collisions in that step
    double turned;     // mean of 1 - cos theta gathered from the lowest energy up
    double kShell;     // cross-sections of inner-shell ionisation, cm2/g
    double lShell;
};

/// Hard collisions of an electron or positron at one point of the grid, cm2/g.
struct HardRow {
    double ionisation; // Moller or Bhabha, above EB
    double radiation;  // bremsstrahlung above EBR
    double annihilation;
};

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
    double ZA = 0;     // (Z/A)eff
    double Z = 0;      // mean atomic number
    double EMIGS = 0;  // lower energy of the angular tables, MeV

    std::vector<ChargedRow> electron, positron, proton; // gridPoints rows each
    std::vector<HardRow> hardElectron, hardPositron;
    std::vector<PhotonRow> photon;
    EnergyIndex photonIndex;
    std::vector<AbsorbingElement> elements;
};

class Matter {
public:
    explicit Matter(const Constants &constants);
    Matter(Constants &&) = delete; // it keeps a reference

    const Medium &operator[](int NB) const { return media[std::size_t(NB)]; } // 1 to 25

    const Constants &constants;
    double EB, EBR, EMAGS; // thresholds of hard collisions, upper energy of the angular tables
    double EMIN, EMAX;     // ends of the charged particles' energy grid
    EnergyIndex gridIndex; // intervals of that grid, the same for all substances and kinds

private:
    std::vector<Medium> media;
};
