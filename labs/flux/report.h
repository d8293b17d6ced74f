// The report of a FLUX run.
#pragma once
#include "labs/flux/steps.h"

/// The results as they stand, into any log: the results file or the file of the intermediate reports. Writes the file
/// of the response function, too.
void ZRN5_NDP(FluxHistories &run, const Transport &t, Log &log);

// Its parts
void reportResponse(FluxHistories &run, Log &log, bool last); // of the run
void reportDepths(const FluxHistories &run, const Transport &t, Log &log);
void reportLayers(const FluxHistories &run, const Transport &t, Log &log);
