// The DEMO lab while it runs: what the user has set, its constants, and its window.
#pragma once
#include "labs/demo/buttons.h"
#include "labs/demo/task.h"
#include "labs/shared/track_view.h"
#include "physics/constants_readers.h"
#include "physics/matter.h"
#include "shell/workstation.h"
#include <memory>

struct Demo {
    explicit Demo(Workstation &w)
        : w(w) {}

    Workstation &w;
    DemoTask task{};
    std::shared_ptr<DemoButtons> buttons{}; // the window keeps them after the run

    LoadedConstants constants{};
    Cutoffs cutoffs{};
    std::unique_ptr<Matter> matter{};

    TrackPane pane{};
    bool projectionChosen = false; // the first choice starts with the side view
    TRACK_COLOURS colours{};

    /// What the user wants instead of the run that goes on: RunFrame::stopping, the code of a Change, or 0.
    int wanted();
};

/// DEMO_PROBEGI: a cylinder as long as the particles need: 4 free paths of photons, the range of charged particles.
void DEMO_PROBEGI(Demo &lab);
/// Gives the cylinder a new size. The start point keeps its share of length and radius.
void resize(Demo &lab, double DZ, double DR);
