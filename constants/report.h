// The constants report (.frc): all tables of a calculation in readable columns.
#pragma once
#include "constants/tables.h"

class Log;

void CONPPRI(const Constants &, Log &out);
