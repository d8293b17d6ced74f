// Named look-ups in the constants tables by column number: N1 holds the arguments, K the values. The steps read
// prepared rows (matter.h) instead; these serve range displays, reports and whatever asks once.
#pragma once
#include "physics/transport.h"

inline constexpr double notInTable = -1e10;

/// How far a particle of energy E comes in substance NB, cm: the mean free path of photons, the range of charged
/// particles (Ro, with all their losses). Targets and their pictures are sized by it.
double wayOf(const Matter &matter, int NP, double E, int NB);

/// Parabola through three energies of TABE. An argument up to 2 % outside is put onto the table's end, also in X.
double QUIP(Transport &t, int N1, int K, double &X);
/// Straight line in TABE; nothing outside.
double QUIPL(Transport &t, int N1, int K, double X);
/// The same in TABP, the proton table.
double QUIPP(Transport &t, int N1, int K, double X);
