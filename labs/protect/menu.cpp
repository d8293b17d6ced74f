#include "labs/protect/menu.h"
#include "shell/workstation.h"

// Not built yet: the run frame says so.
void BREMSS_START(Workstation &w) { w.run.start(Member::BREMSS, nullptr); }
void XRAYS_START(Workstation &w) { w.run.start(Member::XRAYS, nullptr); }
void G_START(Workstation &w) { w.run.start(Member::G, nullptr); }

const std::vector<ui::Template> protectDialogs;
