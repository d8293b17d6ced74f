// The histories of a BARRIER run, without their window.
#pragma once
#include "labs/barrier/scoring.h"
#include "scoring/task_histories.h"

extern template class TaskHistories<BarrierTask, BarrierScores>; // its steps are compiled once, in steps.cpp

class BarrierHistories : public TaskHistories<BarrierTask, BarrierScores> {
public:
    BarrierHistories(BarrierTask &task, Transport &t);
};

/// A whole run with its report. `run` is these histories or a class derived from them.
template <class Histories> void ZARNE2(Histories &run, Transport &t) { runTask(run, t); }
