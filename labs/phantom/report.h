// The report of a PHANTOM run.
#pragma once
#include "labs/phantom/doses.h"
#include "labs/phantom/steps.h"

/// Writes the report on the histories so far, the same in between and at the end, with the files that belong to it:
/// particles on a layer, recorded particles, the dose in a layer. `results` is the results file, whose name they take.
void PHAN_NDP(Log &out, PhantomHistories &run, PhantomDoses &doses, const std::filesystem::path &results, Transport &t);
