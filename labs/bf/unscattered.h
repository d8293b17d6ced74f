// The radiation that comes to a depth without any collision: exactly where all photons go one way with one energy, else
// from many photons of the source.
#pragma once
#include "labs/bf/scoring.h"
#include "physics/matter.h"
#include "shell/numerics/random.h"
#include <functional>

class Log;

struct Unscattered {
    enum Trouble {
        none,
        interrupted,
        besideDetector, // the beam goes past it
        tooThick,       // more than 80 mean free paths along the beam
        tooThickAtAll,  // or along the axis, for a source that is not a single beam
        nothing,        // of many photons none came through
    };
    Trouble trouble = none;
    BfQuantities values{};
};

/// At least twice as accurate as the task wants its factors. `goesOn` is told the number of photons after each batch;
/// false ends the work.
Unscattered unscatteredAt(const BfDepth &depth, const BfTask &task, const Matter &matter, Random &random, Log &log,
                          const std::function<bool(std::int64_t photons)> &goesOn);
