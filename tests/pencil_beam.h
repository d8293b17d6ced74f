// A pencil beam on a plain cylinder in vacuum: the smallest lab there is. The benchmark and the physics tests run it.
#pragma once
#include "physics/history.h"
#include "physics/steps/electron.h"
#include "physics/steps/photon.h"
#include "physics/steps/proton.h"
#include "physics/tally.h"
#include "platform/files/log.h"
#include "tests/shipped_matter.h"

class PencilBeam : public HistoryLab {
public:
    struct Task {
        int kind = Particle::photon;
        double energy = 1;                 // MeV
        int substance = 1;                 // number in the constants
        double thickness = 1, radius = 50; // cm
        std::int64_t histories = 10000;
        int seed = 1;
        double cutoff = 0.01;        // MeV, all kinds
        bool localElectrons = false; // their energy stays where they start
        bool everyStep = false;      // follows electrons step by step also where they can reach no surface
        int slabs = 1;               // layers of equal thickness in the deposit
        int layers = 1, rings = 1;   // zones of the same substance that the cylinder is cut into
    };
    enum Face { front, back, side };

    PencilBeam(const Matter &matter, const Task &task);
    PencilBeam(const PencilBeam &) = delete;
    void run();

    // Per source particle.
    struct Result {
        double mean, error;
    };
    Result deposited() const { return result(0); }
    Result depositedInSlab(int slab) const { return result(std::size_t(1 + slab)); }
    Result number(int kind, Face face) const { return result(left(kind, face)); }
    Result energy(int kind, Face face) const { return result(left(kind, face) + 1); }

    Transport t;

    // --- what the history loop and the steps call
    bool begin(Transport &) { return t.NIST <= task.histories; }
    bool emit(Transport &);
    int photon(Transport &);
    int electron(Transport &);
    int proton(Transport &);
    void store(Transport &);
    void keep(Transport &) { tally.keep(); }
    void discard(Transport &) { tally.discard(); }
    void leave(const Particle &p) {
        std::size_t place = left(p.NP, Face(-1 - p.NZ));
        tally.add(place, p.Q), tally.add(place + 1, p.Q * p.E);
    }
    void depositAt(double Z, double energy);
    void depositAlong(double Z, double Z1, double energy);
    bool confines(const Particle &p, double range) const;

private:
    std::size_t left(int kind, Face face) const { return std::size_t(1 + task.slabs + 2 * (3 * kind + face)); }
    Result result(std::size_t place) const {
        return {tally.mean(place, double(t.NIST)), tally.error(place, double(t.NIST))};
    }

    Task task;
    ZoneGrid cylinder;
    Random random;
    Log log;
    Tally tally;
};

// Its steps, for tests that add something to them.

/// What all kinds share: a score at the surface, deposits by depth.
template <class Kind> struct PencilStep : Kind {
    static constexpr int finished = 20;
    PencilBeam &beam;
    explicit PencilStep(PencilBeam &beam)
        : Kind(beam.zones)
        , beam(beam) {}
    bool land(Transport &t) const { return this->grid.zones() == 1 || Kind::land(t); } // GEOM knows the way out of one
    void left(Transport &t) { beam.leave(t.particle); }
    void stopped(Transport &t) { deposited(t, t.particle.E * t.particle.Q); }
    void deposited(Transport &t, double energy) { beam.depositAt(t.particle.Z, energy); }
    void refused(Transport &t, double energy) { deposited(t, energy); }
    bool endsAtBirth(Transport &t) {
        stopped(t);
        return true;
    }
};

/// Charged particles lose energy on their way; it is spread evenly over the depths that a step passes.
template <class Kind> struct ChargedPencilStep : PencilStep<Kind> {
    static constexpr bool timed = false;
    using PencilStep<Kind>::PencilStep;
    bool confined(const Transport &t, double range) const { return this->beam.confines(t.particle, range); }
    void flown(Transport &t, const Medium &) {
        double lost = t.particle.E - t.secondary.E - t.step.EKLION;
        this->beam.depositAlong(t.particle.Z, t.secondary.Z, lost * t.particle.Q);
    }
};
