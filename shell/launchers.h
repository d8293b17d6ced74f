// Other programs that the menus start.
#pragma once

struct Workstation;

void CALCULATOR();                 // the desktop's own
void KRUVEL_START(Workstation &w); // the companions: while one is open, no lab can start
void VEMTRA_START(Workstation &w);
