// The report of a PHANTOM run.
#pragma once
#include "labs/phantom/steps.h"
#include "physics/faults.h"
#include "scoring/report.h"

/// Writes the report on the histories so far, the same in between and at the end, and the files that go with it:
/// particles on a layer, recorded particles, the energy in a layer.
void PHAN_NDP(Log &out, PhantomHistories &run, const Transport &t);
// Its parts
void reportParticles(Log &log, PhantomHistories &run, const Transport &t);
void reportMedicine(Log &log, const PhantomHistories &run, const Transport &t);
/// A result in short texts: 1.23E-05 +- 4.56E-07.
inline std::string shown(const Estimate &e) { return formatted("(1P,E8.2,' +- ',E8.2)", e.value, e.error); }

/// What follows the last report: files are closed. Returns what went wrong.
std::string closeFiles(PhantomHistories &run, const Transport &t);

/// The run from its first history to its report in the log of `t`. `run` is the lab's histories or a class derived from
/// them. Returns what of its files could not be written.
template <class Histories> std::string ZARNE_PHANTOM(Histories &run, Transport &t) {
    RunTimes times(t.log);
    std::optional<LabStop> trouble;
    try {
        trouble = runHistories(run, t);
    } catch (const LabStop &stop) { // the source finds no place: the histories before have their report
        trouble = stop;
        t.stores.clear(), run.discard(t), --t.NIST;
    }
    t.log.line("==================================== E X I T =================================");
    t.log.line("===================== Р Е З У Л Ь Т А Т Ы  Р А С Ч Е Т А =====================");
    PHAN_NDP(t.log, run, t);
    std::string unwritten = closeFiles(run, t);
    times.stop();
    dumpStore(t.log, "  Основной накопитель:", t.stores.SN, 20);
    dumpStore(t.log, "  Дополнительный накопитель:", t.stores.SD, 10);
    t.log.line(std::string(26, '='));
    if (trouble) throw *trouble;
    return unwritten;
}
