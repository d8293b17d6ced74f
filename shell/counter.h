// The number of histories and the time since the run's start, at the top left of the lab window.
#pragma once
#include "shell/window.h"
#include <chrono>
#include <cstdint>
#include <span>

/// When the window is brought up to date: at ever rarer histories.
class DisplaySchedule {
public:
    /// From history `from` on, the display waits for `step` histories.
    struct Pace {
        std::int64_t from, step;
    };
    /// 10, 20 ... 100, 120 ... 200, 250 ... 500, and so on.
    static const std::span<const Pace> standard;

    explicit DisplaySchedule(std::int64_t first = 10, std::span<const Pace> paces = standard)
        : next(first)
        , paces(paces) {}
    bool due(std::int64_t NIST) const { return NIST == next; }
    void advance() {
        for (const Pace &pace : paces)
            if (pace.from == next) step = pace.step;
        next += step;
    }

private:
    std::int64_t next, step = 1;
    std::span<const Pace> paces;
};

/// The fields of the counter, their y from the second and the third text line on.
struct CounterFields {
    Box NIST{110, 3, 100, 20}, minutes{35, 2, 40, 18}, seconds{100, 2, 25, 18};
};

/// One for each run: it starts the clock.
class HistoryCounter {
public:
    CounterFields fields;
    bool due(std::int64_t NIST) const { return schedule.due(NIST); }
    void ZRN2_WNIST(const LabWindow &window, std::int64_t NIST);

private:
    DisplaySchedule schedule;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    std::int64_t minutesShown = -1;
};
