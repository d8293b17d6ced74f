// The constants report (.frc): all tables of a calculation in readable columns.
#pragma once
#include "constants/tables.h"

class Log;

/// Photon cross-sections of substance m (from 0) up to 100 MeV.
void photonTables(const Constants &, int m, Log &out);
void CONPPRI(const Constants &, Log &out);
