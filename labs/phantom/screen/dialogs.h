// Values that the buttons of the PHANTOM window ask for. Cancel leaves them as they are.
#pragma once
#include <cstdint>

void DLGPHANNAUTORUN(std::int64_t &N_auto);          // histories from picture to picture
void DLGPHANCOLAREARUN(int N_AREA, int &colour);     // of a region's border
void DLGPHANRANGEDRUN(int &MIN_RNGD, int &MAX_RNGD); // doses that are shown, %
