// The menu commands of the UTILITY tools.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void CALCULATOR(); // the desktop's own
void KRUVEL_START(Workstation &w);
void UTIL1_START(Workstation &w);
void HIST_START(Workstation &w);
void SPECTRUM_START(Workstation &w);
extern const std::vector<ui::Template> utilityDialogs;
extern const Member kruvelMember, utility1Member, histogramMember, spectrumMember;
