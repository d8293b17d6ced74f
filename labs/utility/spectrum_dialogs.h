// What the buttons of the spectrum tool ask. Cancel changes nothing.
#pragma once
#include "labs/utility/spectrum_data.h"

void DLGSPECTREMIMARUN(SpectrumData &spectra);                      // the range in which the spectra are compared
void DLGSPECTRFRACTRUN(SpectrumData &spectra);                      // shares of the computed spectra
int DLGSPECTRNUMCALCRUN(const SpectrumData &spectra, int LAB1_NUM); // which of them is shown
void DLGSPECTRPART2RUN(SpectrumData &spectra);                      // share of the second source
