#include "labs/phantom/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void PHANTOM_START(Workstation &w) { w.run.start(Member::PHANTOM, nullptr); }

const std::vector<ui::Template> phantomDialogs;
