// The sums of a PHANTOM run. What a history scores joins them when it ends well; a failed one leaves no trace.
#pragma once
#include "labs/phantom/task.h"
#include "physics/tally.h"

class PhantomScores {
public:
    explicit PhantomScores(const PhantomTask &task);

    /// Energy times weight that stays at a particle's place: in its zone, in the beam detector, in a cell.
    void deposit(const Particle &p, double energy, bool inCell = true);
    /// The same, spread evenly over the way from one place to another in the zone of `p`.
    void depositAlong(const Particle &p, const Place &end, double energy, bool inCells = true);
    /// Energy in cells alone: the mean that photons leave on their way.
    void cellsAlong(const Particle &p, const Place &end, double energy);
    /// The particle has left the phantom; its NZ says through which side.
    void left(const Particle &p);
    void stopped(double energy) {
        sums.add(stoppedPhotons, energy);
    } // photons below their cut-off that nothing absorbs
    void emitted(double weight, double energy) { sums.add(weights, weight), sums.add(energies, energy); }
    /// The particle moves to `end`: it may fall on the layer whose particles are counted. Marks it in TAG1 when it
    /// does.
    void fall(Particle &p, const Particle &end);

    void keep();
    void discard();

    enum Face { front, back, side };
    enum Group { electrons, photons, protonsOnly }; // e- and e+, photons, protons
    double escaped(Group group, Face face) const {
        return sums.sum(escapes + 3 * std::size_t(face) + std::size_t(group));
    }
    double sumOf(std::size_t place) const { return sums.sum(place); }
    double missed(bool behind) const { return sums.sum(behind ? missesZ : missesY); }
    double WNS() const { return sums.sum(weights); }

    /// Places in `sums`.
    static constexpr std::size_t weights = 0, energies = 1, stoppedPhotons = 2, missesY = 3, missesZ = 4, beam = 5,
                                 escapes = 6, focus = 15 /* by direction of rotation */,
                                 zones = 25 /* and zone 1 is 26 */;
    Tally sums;
    Tally cells;         // of the main detector, MeV
    Tally layerCells;    // weight of the particles that fell on the chosen layer, by X and Y
    Tally layerSpectrum; // and by energy

private:
    const PhantomTask &task;
    std::size_t focalCell;
    void addToCell(std::size_t cell, double energy) {
        cells.add(cell, energy);
        if (cell == focalCell) sums.add(focus + std::size_t(task.rotation.NU_ROT), energy);
    }
};
