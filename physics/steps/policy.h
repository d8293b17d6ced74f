// How a lab takes part in the particle steps.
//
// There is one photon step, one electron and positron step and one proton step:
//
//     int photonStep(policy, t);      // physics/steps/photon.h
//     int electronStep(policy, t);    // physics/steps/electron.h
//     int protonStep(policy, t);      // physics/steps/proton.h
//
// Each carries t.particle until it is finished, makes a second particle or fails, and returns the code that the lab's
// history loop reads: Policy::finished, secondaryWaits (the second particle is t.secondary) or Policy::historyFailed.
//
// A policy is a small struct for one lab and particle kind. It derives from StepPolicy and declares again, under the
// same name, what its lab does otherwise; the step is a template, so the compiler puts the hooks in place and a hook
// that does nothing costs nothing. Values that differ are constants with a comment that says what they do:
//
//     struct DemoElectron : ElectronPolicy {
//         static constexpr int finished = 50;
//         Demo &lab;
//         void flown(Transport &t, const Medium &) { lab.scoreFace(t); }
//     };
//     int DEMO_ELP(Demo &lab, Transport &t) { return electronStep(DemoElectron{{lab.grid}, lab}, t); }
//
// PhotonPolicy, ElectronPolicy and ProtonPolicy stand beside their steps and add the values and hooks of the kind.
#pragma once
#include "physics/transport.h"

inline constexpr int secondaryWaits = 21;

/// Why a step cannot go on. A lab's log has its own words for each.
enum class Fault {
    geometry,       // GEOM found no way out (it has told so itself)
    nowhere,        // PRZR found the end of a step in no zone (it has told so itself)
    emptyCollision, // a collision in vacuum
    slowInField,    // below the cut-off in a magnetic field in vacuum, where it would circle for ever
    circles,        // in vacuum a magnetic field leads it round and round
    aboveTables,    // an electric field gave it more energy than the constants reach
};

struct StepPolicy {
    static constexpr int finished = 20;       // what the history loop reads for a particle that has ended
    static constexpr int historyFailed = 777; // the history is to be discarded and repeated

    StepPolicy(const ZoneGrid &grid, double farAway = 0)
        : grid(grid)
        , farAway(farAway) {}

    const ZoneGrid &grid;
    double farAway; // SVAC: flight length in a zone without matter, beyond every boundary, cm

    // --- geometry: the layered cylinder; a lab with zones of another shape gives its own
    int substance(const Transport &t) const { return grid.HOMEP[std::size_t(t.particle.NZ)]; }
    Boundary boundary(Transport &t, double S1) const { return GEOM(grid, t, S1); }
    /// Settles secondary.NZ at the end of a step that met a boundary; false when it lies nowhere. A lab may give a
    /// plane of its own as a boundary and here set the particle down elsewhere, in another direction.
    bool land(Transport &t) const { return PRZR(grid, t); }
    /// The particle has passed a boundary: IZ and IR follow particle.NZ.
    void enter(Transport &t) const { grid.enter(t); }
    NoField field(const Transport &) const { return {}; } // a lab with fields returns a Field

    // --- hooks, in the order in which a step calls them
    /// Asked after every single move of a charged particle: the lab ends it here, because the user wants something
    /// else.
    bool interrupted(const Transport &) { return false; }
    /// The particle stands at a point of its track: the start of a line while t.PEN is set, later the end of each step.
    void trackPoint(Transport &) {}
    /// A piece of path is known: t.particle is its start, t.secondary its end, t.step its length. Scores it.
    void flown(Transport &, const Medium &) {}
    /// The particle has left the geometry; particle.NZ is the exit code.
    void left(Transport &) {}
    /// The particle ends here, below its cut-off or the weight floor.
    void stopped(Transport &) {}
    /// Energy times weight given up at the particle's position: what an interaction leaves on the spot.
    void deposited(Transport &, double /*energy*/) {}
    /// Energy times weight of a particle for which a store had no room. A lab that scores deposits scores it instead.
    void refused(Transport &t, double energy) { t.PESB += energy; }
    /// Writes the lab's lines about a step that failed, before it is counted.
    void report(Transport &, Fault) {}
    /// Faults after which the lab discards and repeats the history; after the others only the particle is lost.
    static constexpr bool discards(Fault fault) { return fault == Fault::nowhere; }
};

/// The code that a failed step returns.
template <class Policy> int failed(Policy &lab, Transport &t, Fault fault) {
    lab.report(t, fault);
    if (Policy::discards(fault)) return Policy::historyFailed;
    t.PESB += t.particle.E * t.particle.Q;
    ++t.KSBOJ;
    return Policy::finished;
}
