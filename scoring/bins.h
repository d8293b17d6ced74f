// Intervals into which results are sorted: energies, angles, radii, times.
#pragma once
#include "physics/energy_index.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

class Bins {
public:
    Bins() = default;
    explicit Bins(std::vector<double> ascending)
        : bounds(std::move(ascending)) {
        if (count() == 0) return;
        std::vector<double> ends{0}; // from the first bound on: an index knows no negative numbers
        for (int i = 0; i < count(); ++i) ends.push_back(to(i) - from(0) + 1e-6 * width(i));
        index = EnergyIndex(ends);
        least = from(0) - 1e-6 * width(0), most = last() + 1e-6 * width(count() - 1);
    }

    /// Those up to an end; the last one may become shorter.
    Bins upTo(double end) const {
        std::vector<double> kept;
        for (double bound : bounds)
            if (bound < end * (1 - 1e-9)) kept.push_back(bound);
        if (kept.size() < bounds.size()) kept.push_back(std::min(end, last()));
        return Bins(kept);
    }

    int count() const { return std::max(0, int(bounds.size()) - 1); }
    double from(int i) const { return bounds[std::size_t(i)]; }
    double to(int i) const { return bounds[std::size_t(i) + 1]; }
    double width(int i) const { return to(i) - from(i); }
    double middle(int i) const { return (from(i) + to(i)) / 2; }
    double last() const { return bounds.back(); }

    /// The interval that holds a value, -1 for what lies outside all of them. A bound belongs to the interval that it
    /// ends, the first one to the first interval. Rounding moves no value across a bound: the line of a source of 1 MeV
    /// falls into the interval that ends at 1 MeV.
    int find(double value) const { return value >= least && value <= most ? closest(value) : -1; }
    int find(double value, int likely) const {
        return likely >= 0 && value > from(likely) && value < to(likely) ? likely : find(value);
    }
    /// The same, but the first or last interval for what lies outside.
    int closest(double value) const { return index(value - from(0)); }

    /// The interval that holds both values; -1 if none does.
    int holding(double one, double other) const {
        int i = find(one);
        return one == other || find(other, i) == i ? i : -1;
    }
    /// Calls share(i, part) for each interval with its part of the range between two values. What lies outside counts
    /// nowhere.
    template <class Share> void cut(double one, double other, Share share) const {
        const double low = std::min(one, other), high = std::max(one, other);
        if (const int i = holding(low, high); i >= 0) return share(i, 1.);
        for (int i = closest(low); i < count() && from(i) < high; ++i)
            if (const double part = std::min(high, to(i)) - std::max(low, from(i)); part > 0)
                share(i, part / (high - low));
    }

    /// Bounds as angles to an axis, in degrees.
    double solidAngle(int i) const { return 2 * std::numbers::pi * (cosine(from(i)) - cosine(to(i))); }
    static double cosine(double degrees) {
        return degrees == 90 ? 0 : degrees == 180 ? -1 : std::cos(degrees * std::numbers::pi / 180);
    }
    /// Bounds as radii.
    double ringArea(int i) const { return std::numbers::pi * (to(i) + from(i)) * width(i); }

    auto begin() const { return bounds.begin(); }
    auto end() const { return bounds.end(); }

private:
    std::vector<double> bounds;
    double least = 0, most = -1;
    EnergyIndex index;
};
