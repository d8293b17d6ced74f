// What the user asks of an ALBEDO run, and what follows from it.
#pragma once
#include "physics/constants_readers.h"
#include "physics/matter.h"
#include "physics/zones.h"
#include "scoring/bins.h"
#include "sources/beam.h"
#include <array>
#include <vector>

/// One of the one or two substances of the barrier.
struct AlbedoLayer {
    int NV;         // its number in the constants tables
    double way = 0; // free path L0 of the source's photons, or range R of its charged particles, cm
    double d = 0;   // thickness, cm
};

struct AlbedoTask {
    static constexpr int NZRI = 20; // thicknesses in one run

    BeamSource source{.NP0 = Particle::electron};
    int LZ = 1;
    std::array<AlbedoLayer, 2> layers{{{13}, {24}}};
    bool hidden = false; // the substance was drawn by chance: the user is to find it out
    Cutoffs cutoffs{};
    /// Slower particles of kind NP are not followed, MeV.
    double cutoff(int NP) const {
        return NP == Particle::photon ? cutoffs.EGL : NP == Particle::proton ? cutoffs.EPL : cutoffs.EEL;
    }
    double EMAX_SP = 1, EMAX_SP_D = 1; // upper ends of the reflected spectra: as scored, as shown, MeV
    int IN_SPK = 50;                   // intervals of the spectra

    double DZ() const { return layers[0].d + (LZ == 2 ? layers[1].d : 0); }
    /// The depths at which the barriers of the 20 thicknesses end, cm.
    std::vector<double> ZRI() const;
    /// How many of them end in the first substance.
    int inFirst() const { return LZ == 1 ? NZRI : NZRI / 2; }
    ZoneGrid grid() const;
    /// Radius of the barrier, cm. It is so wide that hardly anything leaves through its side: many times its thickness,
    /// and also wider than the particles' ways, which an oblique beam flies along a thin sheet.
    double DR() const;

    /// Intervals of the spectra: the first one up to the lowest cut-off, then equal ones.
    Bins E_SPK() const;
    /// How many of such intervals lie wholly within the shown energies.
    int IN_SPK_D(const Bins &E_SPK) const;
    /// Least upper end of the spectra: twice the highest cut-off.
    double leastEnd() const;
    /// The highest one: all that can come back lies below. Positrons bring the energy of their annihilation with them.
    double highestEnd() const { return source.E0 + (source.NP0 == Particle::positron ? 2 * electronMass : 0); }
    /// After another choice of energy or particles: the upper end that is offered. It shows the annihilation line.
    void fitEnd();

    /// The energy that stands for the whole source: of an X-ray tube the effective one, of other spectra the mean.
    double typicalEnergy() const;
    /// Free paths or ranges in the substances, and the thicknesses that are offered first.
    void preset(const Matter &matter);
    /// What a layer may be, as shares of its `way`.
    struct Limits {
        double low, high;
    };
    Limits limits() const { return {0.01, source.NP0 == Particle::photon ? 5. : 1.}; }
};
