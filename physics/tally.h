// Sums over histories with their errors. A history scores into sums of its own, which join the run's when it ends well.
#pragma once
#include "platform/files/stop.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <string>
#include <vector>

/// What n histories left in one place; n may also be the sum of their sources' weights. Nothing for n = 0.
struct HistorySum {
    double sum = 0, square = 0;

    double mean(double n) const { return n > 0 ? sum / n : 0; }
    double error(double n) const { return n > 1 ? std::sqrt(variance(n) / (n - 1)) : 0; } // the standard error
    /// As some labs show it: up to 9 histories over the root of n, not of n - 1.
    double mildError(double n) const { return n > 9 ? error(n) : n > 0 ? std::sqrt(variance(n) / n) : 0; }

    /// The standard error of this sum over another one, when a history leaves more here the more it leaves there.
    /// `product` is the sum over the histories of one times the other.
    double errorPer(const HistorySum &other, double product) const {
        if (other.sum <= 0) return 0;
        const double ratio = sum / other.sum, spread = square - ratio * (2 * product - ratio * other.square),
                     count = other.sum * other.sum / other.square; // of histories that leave something there
        if (count < 1 + 1e-9) return ratio;                        // a single one tells nothing about the others
        return spread > std::max(1e-12, rounding(count)) * square ? std::sqrt(spread * count / (count - 1)) / other.sum
                                                                  : 0;
    }

private:
    /// Sums of n values may be wrong by this part.
    static double rounding(double n) { return n * std::numeric_limits<double>::epsilon(); }
    double variance(double n) const {
        const double spread = square / n - sum / n * (sum / n);
        return spread > rounding(n) * square / n ? spread : 0;
    }
};

class Tally {
public:
    explicit Tally(std::size_t places)
        : cells(affordable(places)) {}
    Tally(Tally &&) = default; // a copy would write into the first one's list
    Tally &operator=(Tally &&) = default;

    /// From the first history on, each has a weight, which it leaves in this place.
    void weigh(std::size_t place) { weights = place, products.resize(cells.size()); }

    void add(std::size_t place, double value) {
        if (value == 0) return;
        Cell &cell = cells[place];
        if (cell.history == 0) {
            if (next == limit) grow();
            *next++ = &cell;
        }
        cell.history += value;
    }
    /// This place is needed soon: the processor fetches it from memory meanwhile. Out of line, the compiler would take
    /// it for a call that does nothing.
    [[gnu::always_inline]] void expect(std::size_t place) const { __builtin_prefetch(&cells[place], 1); }
    /// The history ended well. see(place, value) is called with what it has left in each place.
    void keep() {
        keep([](std::size_t, double) {});
    }
    template <class See> void keep(See see) {
        const double weight = products.empty() ? 0 : cells[weights].history;
        for (Cell **one = touched.data(); one != next; ++one) {
            Cell &cell = **one;
            see(std::size_t(&cell - cells.data()), cell.history);
            if (weight > 0) products[std::size_t(&cell - cells.data())] += cell.history * weight;
            cell.run.sum += cell.history, cell.run.square += cell.history * cell.history, cell.history = 0;
        }
        next = touched.data();
    }
    /// The history failed: as if it had never been.
    void discard() {
        while (next != touched.data()) (*--next)->history = 0;
    }

    std::size_t size() const { return cells.size(); }
    const HistorySum &operator[](std::size_t place) const { return cells[place].run; }
    double sum(std::size_t place) const { return cells[place].run.sum; }
    double mean(std::size_t place, double n) const { return cells[place].run.mean(n); }
    double error(std::size_t place, double n) const { return cells[place].run.error(n); }
    /// Of the result per weight, where histories have weights.
    double errorPerWeight(std::size_t place, double n) const {
        return products.empty() ? error(place, n) : cells[place].run.errorPer(cells[weights].run, products[place]);
    }
    double mildError(std::size_t place, double n) const { return cells[place].run.mildError(n); }
    /// What the current history has left so far.
    double history(std::size_t place) const { return cells[place].history; }

private:
    static std::size_t affordable(std::size_t places) {
        constexpr std::size_t most = 100'000'000; // 2.4 GB
        if (places > most)
            throw LabStop("Слишком много ячеек для результатов: " + std::to_string(places) + ", можно не больше " +
                          std::to_string(most) + ".");
        return places;
    }

    [[gnu::noinline, gnu::cold]] void grow() {
        const std::size_t count = touched.size();
        touched.resize(2 * count + 16);
        next = touched.data() + count, limit = touched.data() + touched.size();
    }

    struct Cell {
        double history = 0; // of this one
        HistorySum run;
    };
    std::vector<Cell> cells;
    std::size_t weights = 0;      // where histories leave their weight, if they have one
    std::vector<double> products; // sums of that times what they leave in each place
    std::vector<Cell *> touched;  // up to `next`, those of this history; one may stand twice
    Cell **next = nullptr, **limit = nullptr;
};

/// The same for places in a row, of which one flight passes many: planes, say. Each has N values, and a history only
/// notes from where to where it left something. Value i is a quantity of the particles that value numberOf(i) counts.
template <std::size_t N, std::size_t (*numberOf)(std::size_t)> class RowTally {
public:
    using Values = std::array<double, N + N % 2>; // the processor adds them by twos

    /// With `weighted`, histories have weights, and errors are those of results per weight.
    explicit RowTally(std::size_t places = 0, bool weighted = false)
        : cells(places)
        , products(weighted ? places : 0) {}

    /// What this history leaves in a place, to add to; reached() must know of it.
    Values &operator[](int place) { return cells[std::size_t(place)].history; }
    void reached(int place) { first = std::min(first, place), behind = std::max(behind, place + 1); }
    void keep(double weight = 1) {
        for (int place = first; !products.empty() && place < behind; ++place)
            for (std::size_t i = 0; i < N; ++i) products[std::size_t(place)][i] += (*this)[place][i] * weight;
        each([](Cell &cell) {
            const Values history = cell.history;
#pragma GCC unroll 8
            for (std::size_t i = 0; i < history.size(); ++i) {
                cell.sum[i] += history[i];
                cell.square[i] += history[i] * history[i];
                cell.product[i] += history[i] * history[numberOf(i)];
            }
            cell.history = {};
        });
    }
    void discard() {
        each([](Cell &cell) { cell.history = {}; });
    }

    HistorySum sum(int place, std::size_t i) const {
        const Cell &cell = cells[std::size_t(place)];
        return {cell.sum[i], cell.square[i]};
    }
    double error(int place, std::size_t i, const HistorySum &weights) const {
        return products.empty() ? sum(place, i).error(weights.sum)
                                : sum(place, i).errorPer(weights, products[std::size_t(place)][i]);
    }
    /// Of value i over the number of its particles: of their mean energy, say.
    double meanError(int place, std::size_t i) const {
        return sum(place, i).errorPer(sum(place, numberOf(i)), cells[std::size_t(place)].product[i]);
    }

private:
    struct Cell {
        Values history{}, sum{}, square{}, product{}; // the last one with the number of its particles
    };
    void each(auto act) {
        for (Cell *cell = cells.data() + first, *end = cells.data() + behind; cell < end; ++cell) act(*cell);
        first = int(cells.size()), behind = 0;
    }

    std::vector<Cell> cells;
    std::vector<Values> products; // sums of the values times the weights of their histories, if they have any
    int first = int(cells.size()), behind = 0; // the places of this history
};
