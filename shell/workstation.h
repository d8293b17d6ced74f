// What the labs share. There is one Workstation; a lab gets it when it runs:
//
//     void DEMO_STR(Workstation &w) {                  // the lab's thread, from Start to "clear the window?"
//         SET_WIND(w.window, {"DEMO_SET_WIND", "...", 180}, w.log);
//         ...                                          // dialogs, set-up: a Stop ends them by itself
//         while (NIST < NISTM && !w.run.wanted()) ...  // histories: finish, write the results, return
//     }
#pragma once
#include "platform/files/log.h"
#include "shell/numerics/random.h"
#include "shell/paths.h"
#include "shell/run.h"
#include "shell/window.h"

/// In the current folder, where the program runs.
inline constexpr const char *runLog = "res_orv.txt";

struct Workstation {
    Paths paths;
    Log log;       // the run log res_orv.txt; during a run the lab's own log
    Random random; // goes on from run to run until the user has a window cleared
    LabWindow window;
    RunFrame run{*this};
};
