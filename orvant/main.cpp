// The workstation: its menus joined with the labs.
#include "labs/albedo/menu.h"
#include "labs/barrier/screen/menu.h"
#include "labs/bf/menu.h"
#include "labs/bremsstrahlung/screen/menu.h"
#include "labs/constants/menu.h"
#include "labs/demo/menu.h"
#include "labs/flux/screen/menu.h"
#include "labs/phantom/screen/menu.h"
#include "labs/protect/menu.h"
#include "labs/utility/menu.h"
#include "labs/shared/dialogs.h"
#include "orvant/menus.h"
#include "orvant/viewers.h"
#include "platform/program.h"
#include "shell/start.h"
#include "shell/start_point.h"
#include "shell/workstation.h"

int main(int argc, char **argv) {
    Workstation w;
    for (const auto &dialogs :
         {viewerDialogs(), startPointDialogs, sharedDialogs, constDialogs, demoDialogs, bfDialogs, albedoDialogs,
          barrierDialogs, phantomDialogs, bremsstrahlungDialogs, fluxDialogs, protectDialogs, utilityDialogs})
        ui::addDialogs(dialogs);
    return ui::runProgram(argc, argv, menus(w), [&] { MAIN__(w); });
}
