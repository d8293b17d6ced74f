// The physics of a BARRIER run: histories and steps without their window.
#pragma once
#include "labs/barrier/scoring.h"
#include "physics/history.h"
#include "physics/tracks.h"
#include <functional>

class BarrierHistories : public HistoryLab {
public:
    BarrierHistories(BarrierTask &task, Transport &t);

    /// Asked after every single step: true ends the run here and now.
    std::function<bool()> stops = [] { return false; };

    BarrierTask &task;
    BarrierScores scores;
    Tracks tracks;                      // of the first NTR histories
    double seen = 0;                    // length that can be seen in the track view, cm
    std::filesystem::path intermediate; // file of the intermediate reports; none without a name

    // --- what the history loop calls
    bool begin(Transport &t);
    bool emit(Transport &t);
    int photon(Transport &t);   // ZRN2_PHT
    int electron(Transport &t); // ZRN2_ELP
    int proton(Transport &t);   // ZRN2_PRT
    void deposit(Transport &t) { scores.deposit(t, t.particle.E * t.particle.Q); }
    void store(Transport &t); // ZRN2_INSN
    bool interrupted(Transport &) { return stops(); }
    void keep(Transport &t);
    void failed(Transport &t) { logDiscarded(t, "***** Сбой  ZARNE2***** NIST="); }
    void discard(Transport &) { scores.discard(); }

    // --- what the steps call
    bool drawn(const Transport &t) const { return t.NIST <= task.run.NTR; }
    /// Neither a boundary nor a plane is in reach, and the way is too short to be seen.
    bool confines(const Transport &t, double range);

private:
    std::vector<double> planes; // ZRI and ZRD
    PlaneGap gap;               // between them
};
