// The ALBEDO lab while it runs, and its window afterwards.
#pragma once
#include "labs/albedo/menu.h"
#include "labs/albedo/results.h"
#include "labs/albedo/scoring.h"
#include "labs/shared/barrier_picture.h"
#include "shell/buttons.h"
#include "shell/workstation.h"
#include <memory>

struct Albedo {
    explicit Albedo(Workstation &w)
        : w(w)
        , buttons(w.run, albedoMember) {}

    Workstation &w;
    AlbedoTask task{};
    LoadedConstants constants{};
    std::unique_ptr<AlbedoScores> scores{}; // of the last calculation
    bool unsaved = false;                   // the user has not decided yet whether to keep them
    std::string lost{};                     // what failures have taken from them

    ButtonStrip buttons;
    BarrierPicture pane{};
    TRACK_COLOURS colours{107, 103, 122, 45};

    Corners panel{};             // of the results
    int NP = Particle::electron; // reflected particles that are shown
    ResultType type = ResultType::An;
    SpectrumLook look{};
    GraphScales scales{};
};
