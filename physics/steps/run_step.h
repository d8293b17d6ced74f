// What the steps of the labs have in common.
#pragma once
#include "physics/steps/policy.h"

/// Steps of a run's histories (history.h): a Stop ends them, and they fill the tracks.
template <class Histories, class Kind> struct HistoryStep : Kind {
    Histories &run;

    explicit HistoryStep(Histories &run)
        : Kind(run.zones)
        , run(run) {}

    bool interrupted(const Transport &) { return run.stops(); }
    void trackPoint(Transport &t) { run.tracks.add(t.particle, t.PEN); }
};

/// The same where the histories do all that the other hooks ask: `flown`, `left` and `report`.
template <class Histories, class Kind> struct RunStep : HistoryStep<Histories, Kind> {
    using HistoryStep<Histories, Kind>::HistoryStep;
    static constexpr int finished = 50;
    static constexpr bool timed = false;                    // nobody asks for the time of flight
    static constexpr bool discards(Fault) { return false; } // a particle that fails is lost, its history counts

    void flown(Transport &t, const Medium &medium) { this->run.flown(t, medium); }
    void left(Transport &t) { this->run.left(t); }
    void report(Transport &t, Fault fault) { this->run.report(t, fault); }
};
