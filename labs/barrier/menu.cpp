#include "labs/barrier/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void ZRN2_START(Workstation &w) { w.run.start(Member::BARRIER, nullptr); }

const std::vector<ui::Template> barrierDialogs;
