// The workstation: its menus joined with the labs.
#include "labs/constants/menu.h"
#include "labs/demo/menu.h"
#include "labs/shared/dialogs.h"
#include "orvant/menus.h"
#include "platform/program.h"
#include "shell/dialogs.h"
#include "shell/start.h"
#include "shell/workstation.h"

int main(int argc, char **argv) {
    Workstation w;
    for (const auto &dialogs :
         {viewerDialogs(), startPointDialogs, launcherDialogs, sharedDialogs, constDialogs, demoDialogs})
        ui::addDialogs(dialogs);
    return ui::runProgram(argc, argv, menus(w), [&] { MAIN__(w); });
}
