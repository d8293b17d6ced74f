// The companion programs, which the menus start like a lab: while one is open, no lab can start.
#pragma once

struct Workstation;

/// Runs a program of the install folder until the user closes it. The label is its line in the run log.
void runCompanion(Workstation &w, const char *label, const char *place);
