// Interpolation in tables whose arguments ascend, of single or double precision. Nothing is extrapolated: outside the
// table there is no value, and three lines tell the log, if one is given.
#pragma once
#include "platform/files/log.h"
#include <algorithm>
#include <cstddef>
#include <optional>
#include <type_traits>

template <class Arguments> void logOutside(Log &log, std::string routine, double x, const Arguments &ax) {
    if (std::is_same_v<std::decay_t<decltype(ax[0])>, double>) routine = "D" + routine;
    log.line(routine, ") ОШИБКА! X.LT.AX(1).OR.X.GT.AX(N)===");
    log.line("X,AX(1),N,AX(N):", x, ax[0], std::size(ax), ax[std::size(ax) - 1]);
    log.line(routine, ") ", std::string(35, '='));
}

/// Interval i (from 0) with ax[i] < x <= ax[i + 1]; an inner node belongs to the interval that it ends.
template <class Arguments>
std::optional<std::size_t> INDECS(double x, const Arguments &ax, Log *log = nullptr, const char *routine = "INDECS") {
    std::size_t low = 0, high = std::size(ax) - 1;
    if (!(x >= ax[low] && x <= ax[high])) {
        if (log) logOutside(*log, routine, x, ax);
        return {};
    }
    while (high - low > 1) {
        std::size_t middle = (low + high) / 2;
        (x <= ax[middle] ? high : low) = middle;
    }
    return low;
}

/// Straight line between the two nearest nodes.
template <class Arguments, class Values>
std::optional<double> LINTX(double x, const Arguments &ax, const Values &values, Log *log = nullptr) {
    auto i = INDECS(x, ax, log, "LINTX");
    if (!i) return {};
    return values[*i] + (values[*i + 1] - values[*i]) * (x - ax[*i]) / (ax[*i + 1] - ax[*i]);
}

/// The same under the name of the routine for short tables.
template <class Arguments, class Values>
std::optional<double> LINTX1(double x, const Arguments &ax, const Values &values, Log *log = nullptr) {
    return LINTX(x, ax, values, log);
}

/// Bilinear interpolation; values[i][j] belongs to ax[i] and ay[j].
template <class ArgumentsX, class ArgumentsY, class Values> std::optional<double>
LINTXY(double x, double y, const ArgumentsX &ax, const ArgumentsY &ay, const Values &values, Log *log = nullptr) {
    auto i = INDECS(x, ax, log);
    auto j = i ? INDECS(y, ay, log) : i;
    if (!j) return {};
    double p = (x - ax[*i]) / (ax[*i + 1] - ax[*i]), q = (y - ay[*j]) / (ay[*j + 1] - ay[*j]);
    auto along = [&](std::size_t k) { return values[*i][k] + p * (values[*i + 1][k] - values[*i][k]); };
    return along(*j) + q * (along(*j + 1) - along(*j));
}

/// Parabola through three neighbouring nodes, from the one at or below x upwards (at the end of the table: the last
/// three).
template <class Arguments, class Values>
std::optional<double> NKINT(double x, const Arguments &ax, const Values &values, Log *log = nullptr) {
    auto i = INDECS(x, ax, log, "NKINT");
    if (!i) return {};
    std::size_t s = std::min(*i + (x == ax[*i + 1]), std::size(ax) - 3);
    double a = ax[s], b = ax[s + 1], c = ax[s + 2];
    return values[s] * (x - b) * (x - c) / ((a - b) * (a - c)) +
           values[s + 1] * (x - a) * (x - c) / ((b - a) * (b - c)) +
           values[s + 2] * (x - a) * (x - b) / ((c - a) * (c - b));
}
