// The report of a BARRIER run.
#pragma once
#include "labs/barrier/steps.h"

/// The results as they stand, into any log: the results file or the file of the intermediate reports.
void ZRN2_NDP(const BarrierHistories &run, const Transport &t, Log &log);

// Its parts
void reportDepths(const BarrierHistories &run, const Transport &t, Log &log);
void reportDistributions(const BarrierHistories &run, const Transport &t, Log &log);
