// Sums over histories with their errors. A history scores into sums of its own, which join the run's when it ends well.
#pragma once
#include <cmath>
#include <cstdint>
#include <vector>

class Tally {
public:
    explicit Tally(std::size_t places)
        : history(places)
        , sums(places)
        , squares(places) {
        touched.reserve(places);
    }

    void add(std::size_t place, double value) {
        if (value == 0) return;
        if (history[place] == 0) touched.push_back(place);
        history[place] += value;
    }
    /// The history ended well.
    void keep() {
        for (std::size_t place : touched) {
            double value = history[place];
            sums[place] += value, squares[place] += value * value, history[place] = 0;
        }
        touched.clear();
    }
    /// The history failed: as if it had never been.
    void discard() {
        for (std::size_t place : touched) history[place] = 0;
        touched.clear();
    }

    std::size_t size() const { return sums.size(); }
    double sum(std::size_t place) const { return sums[place]; }
    /// Per history, and its standard error.
    double mean(std::size_t place, std::int64_t histories) const { return sums[place] / double(histories); }
    double error(std::size_t place, std::int64_t histories) const {
        double n = double(histories), m = sums[place] / n;
        return n > 1 ? std::sqrt(std::max(0.0, squares[place] / n - m * m) / (n - 1)) : 0;
    }

private:
    std::vector<double> history, sums, squares;
    std::vector<std::size_t> touched; // places of this history; one may stand twice
};
