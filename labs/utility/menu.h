// The menu commands of the UTILITY tools.
#pragma once
#include "platform/template.h"

struct Workstation;

void UTIL1_START(Workstation &w);
void HIST_START(Workstation &w);
void SPECTRUM_START(Workstation &w);
extern const std::vector<ui::Template> utilityDialogs;
