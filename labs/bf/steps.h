// The physics of a BF run: histories and steps without their window.
#pragma once
#include "labs/bf/scoring.h"
#include "physics/history.h"
#include "physics/steps/electron.h"
#include "physics/steps/photon.h"
#include "physics/steps/run_step.h"
#include "physics/steps/weights.h"
#include "physics/tally.h"
#include <span>

/// Histories for one barrier, or for all planes of the semi-infinite medium at once.
class BfHistories : public HistoryLab {
public:
    BfHistories(const BfTask &task, std::span<const BfResult> depths, Transport &t);

    /// What was scored at depth k.
    BfQuantities scattered(std::size_t k) const;

    const BfTask &task; // accuracy and splitting may change while it runs
    ZoneGrid grid;
    double DBAR_DSP; // way to the last depth, mean free paths
    double WNS = 0;  // sum of the source photons' weights
    double PER = 0;  // energy that left through the side, MeV times weight

    // --- what the history loop calls
    bool begin(Transport &) { return !stops(); }
    bool emit(Transport &t);
    int photon(Transport &t);   // FN_PHT
    int electron(Transport &t); // FN_ELP
    int proton(Transport &) { return 50; }
    void store(Transport &t);
    void keep(Transport &) { WNS += source.WIST, tally.keep(); }
    void discard(Transport &) { tally.discard(); }

    // --- what the steps call
    /// Mean free paths of the source's photons from here to the last depth; below 0 behind it.
    double ahead(const Particle &p) const;
    /// The share of their coefficient with which photons fly further. Those that may be drawn collide more often, so
    /// that there is something to see.
    double stretched(const Transport &t) const;
    /// The weight with which a photon of this place, energy and direction would bring as much to the next depth as all
    /// that come there.
    double usualWeight(const Transport &t) const;
    /// Within half a mean free path of a depth where photons count.
    bool nearPlane(const Particle &p) const;
    void flown(Transport &t, const Medium &);
    void left(const Transport &t) {
        if (t.particle.NZ == -3) PER += t.particle.E * t.particle.Q;
    }
    void report(Transport &t, Fault fault);

private:
    /// The least coefficient that photons of this energy meet in a substance of the task while they lose energy, cm2/g.
    double leastCoefficient(const Transport &t, std::size_t substance, double E) const;
    std::array<double, 2> leastCoefficients(const Transport &t, double E) const; // in both, 1/cm

    SourceParticle source;
    std::vector<double> planes;                // ZRI
    std::array<std::vector<double>, 2> lowest; // coefficient of a substance up to each energy of its table, cm2/g
    std::array<double, 2> sent;                // least coefficients of photons of the source energy, 1/cm
    double TAIR;
    Tally tally; // three quantities at each depth
};
