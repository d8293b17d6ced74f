// Sums over histories with their errors. A history scores into sums of its own, which join the run's when it ends well.
#pragma once
#include "platform/files/stop.h"
#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

class Tally {
public:
    explicit Tally(std::size_t places)
        : cells(affordable(places)) {}
    Tally(Tally &&) = default; // a copy would write into the first one's list
    Tally &operator=(Tally &&) = default;

    void add(std::size_t place, double value) {
        if (value == 0) return;
        double &history = cells[place].history;
        if (history == 0) {
            if (next == limit) grow();
            *next++ = place;
        }
        history += value;
    }
    /// The history ended well.
    void keep() {
        for (const std::size_t *place = touched.data(); place != next; ++place) {
            Cell &cell = cells[*place];
            cell.sum += cell.history, cell.square += cell.history * cell.history, cell.history = 0;
        }
        next = touched.data();
    }
    /// The history failed: as if it had never been.
    void discard() {
        while (next != touched.data()) cells[*--next].history = 0;
    }

    std::size_t size() const { return cells.size(); }
    double sum(std::size_t place) const { return cells[place].sum; }
    /// Mean and its standard error for n histories, or for the sum n of their sources' weights. Nothing for n = 0.
    double mean(std::size_t place, double n) const { return n > 0 ? sum(place) / n : 0; }
    double error(std::size_t place, double n) const { return n > 1 ? std::sqrt(variance(place, n) / (n - 1)) : 0; }
    /// As some labs show it: up to 9 histories over the root of n, not of n - 1.
    double mildError(std::size_t place, double n) const {
        return n > 9 ? error(place, n) : n > 0 ? std::sqrt(variance(place, n) / n) : 0;
    }

private:
    static std::size_t affordable(std::size_t places) {
        constexpr std::size_t most = 100'000'000; // 2.4 GB
        if (places > most)
            throw LabStop("Слишком много ячеек для результатов: " + std::to_string(places) + ", можно не больше " +
                          std::to_string(most) + ".");
        return places;
    }
    double variance(std::size_t place, double n) const {
        double m = sum(place) / n;
        return std::max(0.0, cells[place].square / n - m * m);
    }

    [[gnu::noinline, gnu::cold]] void grow() {
        const std::size_t count = touched.size();
        touched.resize(2 * count + 16);
        next = touched.data() + count, limit = touched.data() + touched.size();
    }

    struct Cell { // of one place: in this history, and over the run
        double history = 0, sum = 0, square = 0;
    };
    std::vector<Cell> cells;
    std::vector<std::size_t> touched; // up to `next`, the places of this history; one may stand twice
    std::size_t *next = nullptr, *limit = nullptr;
};
