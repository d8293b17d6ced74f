// The histories of a FLUX run, without their window.
#pragma once
#include "labs/flux/scoring.h"
#include "scoring/task_histories.h"

extern template class TaskHistories<FluxTask, FluxScores>; // its steps are compiled once, in steps.cpp

class FluxHistories : public TaskHistories<FluxTask, FluxScores> {
public:
    FluxHistories(FluxTask &task, Transport &t);

    std::filesystem::path responseFile; // of the response function; none without a name
    std::string trouble;                // why it could not be written

    bool emit(Transport &t);
};

/// The file of the response function beside a file of the task: name.de5 has name_rf.dat.
std::filesystem::path responseFileOf(std::filesystem::path file);

/// A whole run with its report. `run` is these histories or a class derived from them.
template <class Histories> void ZARNE5(Histories &run, Transport &t) { runTask(run, t); }
