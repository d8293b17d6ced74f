#include "labs/bf/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void FN_START(Workstation &w) { w.run.start(Member::BF, nullptr); }

const std::vector<ui::Template> bfDialogs;
