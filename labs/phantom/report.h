// The report of a PHANTOM run.
#pragma once
#include "labs/phantom/doses.h"
#include "labs/phantom/steps.h"

/// Writes the report on the histories run so far; the same at every intermediate report and at the end. Also writes
/// what goes with it: particles on a layer, recorded particles, the distribution in a layer.
void PHAN_NDP(Log &out, PhantomHistories &run, PhantomDoses &doses, const Transport &t);
