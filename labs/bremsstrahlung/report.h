// The report of a BREMSSTRAHLUNG run.
#pragma once
#include "labs/bremsstrahlung/steps.h"

/// The results as they stand, into any log: the results file or the file of the intermediate reports.
void BREMSSTR_NDP(const BremsstrahlungHistories &run, const Transport &t, Log &log);

/// Its second half: the spectra by barrier and direction, and the dose that they give in air.
void reportSpectra(const BremsstrahlungScores &scores, const BremsstrahlungTask &task, double EGL, Log &log);
/// Dose in air at 1 m from a point that sends out one photon of energy E a steradian, microgray.
double doseAtMetre(double E);
