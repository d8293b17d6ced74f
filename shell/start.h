// Start-up of the program.
#pragma once

struct Workstation;

/// The main routine: run log, window sizes, install folder, first window, welcome. The labs start from the menus.
void MAIN__(Workstation &w);
