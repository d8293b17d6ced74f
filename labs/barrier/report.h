// The report of a BARRIER run.
#pragma once
#include "labs/barrier/steps.h"
#include "physics/faults.h"
#include "scoring/report.h"

/// The results as they stand, into any log: the results file or the file of the intermediate reports.
void ZRN2_NDP(const BarrierHistories &run, const Transport &t, Log &log);
/// The last part of the results file.
void reportRun(const BarrierHistories &run, const Transport &t);

/// The run from its first history to its report in the log of `t`. `run` is the lab's histories or a class derived from
/// them.
template <class Histories> void ZARNE2(Histories &run, Transport &t) {
    RunTimes times(t.log);
    std::optional<LabStop> trouble = runHistories(run, t);
    reportRun(run, t);
    times.stop();
    dumpStore(t.log, "  Основной накопитель:", t.stores.SN, 60);
    dumpStore(t.log, "  Дополнительный накопитель:", t.stores.SD, 60);
    if (trouble) throw *trouble;
}
