// The number of histories and the time since the run's start, at the top left of the lab window.
#pragma once
#include "shell/window.h"
#include <chrono>
#include <cstdint>

/// When the window is brought up to date: at 10, 20 ... 100, 120 ... 200, 250 ... 500, and ever more rarely.
class DisplaySchedule {
public:
    /// First display, and the step up to history 10.
    explicit DisplaySchedule(std::int64_t first = 10, std::int64_t step = 1)
        : next(first)
        , step(step) {}
    bool due(std::int64_t NIST) const { return NIST == next; }
    void advance();

private:
    std::int64_t next, step;
};

/// One for each run: it starts the clock.
class HistoryCounter {
public:
    bool due(std::int64_t NIST) const { return schedule.due(NIST); }
    void ZRN2_WNIST(const LabWindow &window, std::int64_t NIST);

private:
    DisplaySchedule schedule;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::int64_t minutesShown = -1;
};
