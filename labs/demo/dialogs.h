// The dialogs in which the user sets a DEMO run. Each takes over what was confirmed, and logs it.
#pragma once
#include "labs/demo/task.h"

class Log;

void CHOO_SBS(DemoTask &task, Log &log);
void CHOO_E0(DemoTask &task, Log &log);
void CHOO_EFIELD(DemoTask &task, Log &log);
void CHOO_BFIELD(DemoTask &task, Log &log);
void CHOO_XYZ0(DemoTask &task, Log &log);

/// Length and radius are asked in relation to range and length; they return the new one in cm.
double CHOO_ZMAX(const DemoTask &task, Log &log);
double CHOO_RMAX(const DemoTask &task, Log &log);
