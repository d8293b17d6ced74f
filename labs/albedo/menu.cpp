#include "labs/albedo/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void ALB_START(Workstation &w) { w.run.start(Member::ALBEDO, nullptr); }

const std::vector<ui::Template> albedoDialogs;
