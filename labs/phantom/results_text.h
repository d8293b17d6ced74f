// The results on the screen as a text: for the results file.
#pragma once
#include "labs/phantom/dose_panel.h"

void writeShown(Log &log, const ShownDoses &shown, const DoseSettings &settings); // PHAN_PASSFILE
