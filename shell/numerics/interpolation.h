// Interpolation in tables whose arguments ascend. Nothing is extrapolated: outside the table there is no value.
#pragma once
#include <cstddef>
#include <optional>

/// Interval i (from 0) with ax[i] < x <= ax[i + 1]; an inner node belongs to the interval that it ends.
template <class Arguments> std::optional<std::size_t> INDECS(double x, const Arguments &ax) {
    std::size_t low = 0, high = std::size(ax) - 1;
    if (!(x >= ax[low] && x <= ax[high])) return {};
    while (high - low > 1) {
        std::size_t middle = (low + high) / 2;
        (x <= ax[middle] ? high : low) = middle;
    }
    return low;
}

/// Straight line between the two nearest nodes.
template <class Arguments, class Values>
std::optional<double> LINTX(double x, const Arguments &ax, const Values &values) {
    auto i = INDECS(x, ax);
    if (!i) return {};
    return values[*i] + (values[*i + 1] - values[*i]) * (x - ax[*i]) / (ax[*i + 1] - ax[*i]);
}

/// Bilinear interpolation; values[i][j] belongs to ax[i] and ay[j].
template <class ArgumentsX, class ArgumentsY, class Values>
std::optional<double> LINTXY(double x, double y, const ArgumentsX &ax, const ArgumentsY &ay, const Values &values) {
    auto i = INDECS(x, ax), j = INDECS(y, ay);
    if (!i || !j) return {};
    double p = (x - ax[*i]) / (ax[*i + 1] - ax[*i]), q = (y - ay[*j]) / (ay[*j + 1] - ay[*j]);
    auto along = [&](std::size_t k) { return values[*i][k] + p * (values[*i + 1][k] - values[*i][k]); };
    return along(*j) + q * (along(*j + 1) - along(*j));
}

/// Parabola through three neighbouring nodes, from the one at or below x upwards (at the end of the table: the last
/// three).
template <class Arguments, class Values>
std::optional<double> NKINT(double x, const Arguments &ax, const Values &values) {
    std::size_t low = 0, high = std::size(ax) - 1;
    if (!(x >= ax[low] && x <= ax[high])) return {};
    while (high - low > 1) {
        std::size_t middle = (low + high) / 2;
        (ax[middle] > x ? high : low) = middle;
    }
    if (high == std::size(ax) - 1) --low;
    double a = ax[low], b = ax[low + 1], c = ax[low + 2];
    return values[low] * (x - b) * (x - c) / ((a - b) * (a - c)) +
           values[low + 1] * (x - a) * (x - c) / ((b - a) * (b - c)) +
           values[low + 2] * (x - a) * (x - b) / ((c - a) * (c - b));
}
