// The results on the screen as a text: for the results file.
#pragma once
#include "labs/phantom/results/shown_doses.h"

void writeShown(Log &log, const ShownDoses &shown, int N_AREA);
