// The sums of a PHANTOM run. What a history scores joins them when it has ended well; a failed one leaves no trace.
#pragma once
#include "labs/phantom/results/cell_sums.h"
#include "labs/phantom/task.h"
#include "physics/tally.h"

class PhantomScores {
public:
    explicit PhantomScores(const PhantomTask &task);

    /// Energy times weight that stays where the particle is: in its zone, in the beam detector, in a cell.
    void deposit(const Particle &p, double energy, bool inCell);
    /// The same on the way of a particle to `end`, evenly.
    void depositAlong(const Particle &p, const Particle &end, double energy, bool inCells);
    /// The mean energy that photons leave in the cells on their way; the zones count what they really leave.
    void averageAlong(const Particle &p, const Particle &end, double energy);
    /// The particle has left the phantom through the side that its NZ says.
    void left(const Particle &p);
    /// A turned particle flies past the phantom, from beside it or from behind it.
    void missed(bool behind) { sums.add(behind ? missesZ : missesY, 1); }
    /// A photon below its cut-off that nothing absorbs.
    void stopped(double energy) { sums.add(stoppedPhotons, energy); }
    void emitted(double weight, const Particle &p) {
        sums.add(weights, weight), sums.add(startWeights, p.Q), sums.add(energies, p.E * p.Q);
    }
    /// The particle flies to `end`: it may fall on the layer whose particles count. Each counts once.
    void fall(Particle &p, const Particle &end);

    void keep();
    void discard();

    /// Places in `sums`: what weighs the source particles' results, their start weight and energy, MeV of photons
    /// without an absorber, turned particles that missed, MeV in the beam detector and in all zones; MeV that escaped,
    /// by side and kind; MeV in the focal cell by direction of rotation; MeV in zone NZ at zones + NZ.
    enum Sum : std::size_t {
        weights,
        startWeights,
        energies,
        stoppedPhotons,
        missesY,
        missesZ,
        beam,
        deposited,
        escapes,
        focus = escapes + 9,
        zones = focus + 11
    };
    enum Side { backward, forward, aside };
    enum Group { electrons, photons, protons }; // electrons and positrons together
    static std::size_t escape(Side side, Group group) { return escapes + 3 * std::size_t(side) + std::size_t(group); }

    RepeatingTally sums;
    RepeatingTally cells; // of the main detector, MeV
    CellSums together;    // of many cells
    Tally layerCells;     // weight of what fell on the chosen layer, by X (fastest) and Y
    Tally layerSpectrum;  // and by energy

private:
    /// On its way from the source: a beam that was turned may come through the detector once more.
    bool inBeamDetector(const Particle &p) const { return p.NZ == task.beam.NZ && p.NZI == 1 && p.A1 < 1; }
    const PhantomTask &task;
    std::size_t focalCell;
};
