// A run of a task from its first history to the end of its report.
#pragma once
#include "physics/faults.h"
#include "physics/history.h"
#include "scoring/report.h"

/// `run` is the lab's histories or a class derived from them. report() writes their report to the log of `t`, which
/// then ends with the dump of the stores.
template <class Histories, class Report>
void wholeRun(Histories &run, Transport &t, Report report, const StoreDump &dump) {
    RunTimes times(t.log);
    std::optional<LabStop> trouble = runHistories(run, t);
    const Log::Together inOneGo(t.log);
    t.log.line("==================================== E X I T =================================");
    if (t.NIST > 0) {
        t.log.line("===================== Р Е З У Л Ь Т А Т Ы  Р А С Ч Е Т А =====================");
        report();
    }
    times.stop();
    dumpStore(t.log, "  Основной накопитель:", t.stores.SN, dump.main, dump.layout);
    dumpStore(t.log, "  Дополнительный накопитель:", t.stores.SD, dump.additional, dump.layout);
    t.log.line("==========================");
    if (trouble) throw *trouble;
}
