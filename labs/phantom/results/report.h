// The report of a PHANTOM run.
#pragma once
#include "labs/phantom/steps.h"
#include "scoring/whole_run.h"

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

/// A whole run. Returns what of its files could not be written.
template <class Histories> std::string ZARNE_PHANTOM(Histories &run, Transport &t) {
    std::string unwritten;
    auto report = [&] {
        if (run.task.recorder && !run.task.recorder->append(t)) run.askForRoom(); // the report tries again
        PHAN_NDP(t.log, run, t);
        unwritten = closeFiles(run, t);
    };
    wholeRun(run, t, report, {20, 10});
    return unwritten;
}
