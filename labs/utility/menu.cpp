#include "labs/utility/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void UTIL1_START(Workstation &w) { w.run.start(Member::UTILITY_1, nullptr); }
void HIST_START(Workstation &w) { w.run.start(Member::HISTOGRAM, nullptr); }
void SPECTRUM_START(Workstation &w) { w.run.start(Member::SPECTRUM, nullptr); }

const std::vector<ui::Template> utilityDialogs;
