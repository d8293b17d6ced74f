// The BF lab while it runs, and its window afterwards.
#pragma once
#include "labs/bf/menu.h"
#include "labs/bf/scoring.h"
#include "labs/shared/barrier_picture.h"
#include "labs/shared/meanwhile.h"
#include "physics/constants_readers.h"
#include "platform/files/stop.h"
#include "shell/buttons.h"
#include "shell/workstation.h"

struct Bf {
    explicit Bf(Workstation &w)
        : w(w)
        , buttons(w.run, bfMember) {}

    Workstation &w;
    BfTask task{};

    LoadedConstants constants{};
    Cutoffs cutoffs{};

    std::vector<BfResult> results{}; // at all depths
    std::size_t KSL = 0;             // how many of them are known or in work
    std::size_t running = 0;         // the first one that still changes
    std::int64_t NIST = 0;           // histories of the last calculation

    ButtonStrip buttons;
    bool picture = false;   // the results are a graph, not a table
    bool nextLayer = false; // this thickness is good enough for the user

    BarrierPicture pane{};
    Corners panel{}; // of the results
    TRACK_COLOURS colours{11, 96, 122, 45};

    Meanwhile<BfTask> question{};     // of a Change
    std::optional<LabStop> trouble{}; // that has ended the last calculation

    /// What is on the screen.
    std::span<const BfResult> shown() const { return std::span(results).first(KSL); }
    bool stopped() const { return w.run.wanted() == RunFrame::stopping; }
};
