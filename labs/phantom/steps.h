// The histories of a PHANTOM run: without a window they run as they are, a window derives from them.
#pragma once
#include "labs/phantom/geometry.h"
#include "labs/phantom/recorder.h"
#include "labs/phantom/scores.h"
#include "labs/phantom/source.h"
#include "physics/history.h"
#include "physics/tracks.h"
#include <functional>
#include <memory>

/// A task with its source, read from one file.
struct PhantomRun {
    PhantomTask task;
    std::unique_ptr<PhaseSpaceRecorder> recorder; // none without a phase-space file
    std::unique_ptr<PhantomSource> source;
};

class PhantomHistories : public HistoryLabIn<PhantomZones> {
public:
    PhantomHistories(PhantomRun &run, Transport &t);

    /// Asked after every single step: true ends the run here and now.
    std::function<bool()> stops = [] { return false; };
    /// Called between histories, when one has joined the sums: counter, pictures, buttons, reports.
    std::function<void()> between = [] {};

    PhantomTask &task;
    PhantomSource &source;
    PhaseSpaceRecorder *recorder;
    PhantomScores scores;
    Tracks tracks;
    double seen = 0; // length that can be seen in the track view, cm; only the first NTR histories are drawn
    double S1MAX;    // longest flight, as the log gives it

    // --- what the history loop calls
    bool begin(Transport &t);
    bool emit(Transport &t);
    int photon(Transport &t);   // ZRN_PHAN_PHT
    int electron(Transport &t); // ZRN_PHAN_ELP
    int proton(Transport &t);   // ZRN_PHAN_PRT
    void deposit(Transport &t);
    void store(Transport &t);
    bool interrupted(Transport &) { return stops(); }
    void keep(Transport &t);
    void discard(Transport &t);
};
