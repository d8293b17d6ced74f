// Steps whose lab's histories do all that the hooks ask. They have the members `zones`, `stops`, `tracks`, `flown`,
// `left` and `report`.
#pragma once
#include "physics/steps/policy.h"

template <class Histories, class Kind> struct RunStep : Kind {
    static constexpr int finished = 50;
    static constexpr bool timed = false;                    // nobody asks for the time of flight
    static constexpr bool discards(Fault) { return false; } // a particle that fails is lost, its history counts

    Histories &run;

    explicit RunStep(Histories &run)
        : Kind(run.zones)
        , run(run) {}

    bool interrupted(const Transport &) { return run.stops(); }
    void trackPoint(Transport &t) { run.tracks.add(t.particle, t.PEN); }
    void flown(Transport &t, const Medium &medium) { run.flown(t, medium); }
    void left(Transport &t) { run.left(t); }
    void report(Transport &t, Fault fault) { run.report(t, fault); }
};
