#include "labs/flux/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void FLUX_START(Workstation &w) { w.run.start(Member::FLUX, nullptr); }

const std::vector<ui::Template> fluxDialogs;
