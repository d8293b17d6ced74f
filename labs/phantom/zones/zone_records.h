// The phantom itself in a task file: colours, the grid of the main detector, and the zones with what they hold.
#pragma once
#include "labs/phantom/zones/detector.h"
#include "sources/checked_records.h"

/// Reads, checks and logs the records (PHANTOM_BDOBJ). Needs the constants and the cut-offs.
void PHANTOM_BDOBJ(RecordReader &in, const Matter &matter, Log &log, Phantom &phantom, MainDetector &detector,
                   BeamDetector &beam);
