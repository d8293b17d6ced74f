#include "labs/bremsstrahlung/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void BREMSSTR_START(Workstation &w) { w.run.start(Member::BREMSSTRAHLUNG, nullptr); }

const std::vector<ui::Template> bremsstrahlungDialogs;
