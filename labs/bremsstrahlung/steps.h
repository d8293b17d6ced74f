// The histories of a BREMSSTRAHLUNG run, without their window.
#pragma once
#include "labs/bremsstrahlung/scoring.h"
#include "scoring/task_histories.h"

class BremsstrahlungHistories : public TaskHistories<BremsstrahlungTask, BremsstrahlungScores> {
public:
    BremsstrahlungHistories(BremsstrahlungTask &task, Transport &t);

    bool emit(Transport &t);
    int photon(Transport &t);
    int electron(Transport &t);
    int proton(Transport &t);
};

/// A whole run with its report. `run` is these histories or a class derived from them.
template <class Histories> void ZARNE44(Histories &run, Transport &t) { runTask(run, t); }
