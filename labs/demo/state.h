// The DEMO lab while it runs: what the user has set, its constants, and its window.
#pragma once
#include "labs/demo/buttons.h"
#include "labs/demo/menu.h"
#include "labs/demo/task.h"
#include "labs/shared/shown_histories.h"
#include "labs/shared/track_view.h"
#include "physics/constants_readers.h"
#include "shell/workstation.h"
#include <memory>

struct Demo {
    explicit Demo(Workstation &w)
        : w(w) {}

    Workstation &w;
    DemoTask task{};
    std::shared_ptr<DemoButtons> buttons{}; // the window keeps them after the run

    LoadedConstants constants{};
    double reach = 0; // energy that the constants were chosen to reach in an electric field, MeV
    Cutoffs cutoffs{};

    TrackPane pane{};
    bool projectionChosen = false; // the first choice starts with the side view
    TRACK_COLOURS colours{};
    DrawnHistories drawn{}; // since the view was cleared: a run that follows by itself draws on the same picture

    /// What the user wants instead of the run that goes on: RunFrame::stopping, the code of a Change, or 0.
    int wanted() {
        int code = w.run.wanted();
        if (task.FIELDS_ON || (code != CH_EFIELD && code != CH_BFIELD)) return code;
        w.run.changed(); // there are no fields to change
        return 0;
    }
};
