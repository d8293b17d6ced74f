// The physics of a BARRIER run: histories and steps without their window.
#pragma once
#include "labs/barrier/scoring.h"
#include "physics/history.h"
#include "physics/tracks.h"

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
    void deposit(Transport &t);
    void store(Transport &t); // ZRN2_INSN
    bool interrupted(Transport &) { return stops(); }
    void keep(Transport &t);
    void discard(Transport &) { scores.discard(); }
};
