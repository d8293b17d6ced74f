// The interval of a table that holds an energy, found without a search.
#pragma once
#include <bit>
#include <cstdint>
#include <span>
#include <vector>

/// Cells of equal exponent and leading bits of a double lead to the last grid point at or below them; a few comparisons
/// settle the rest. Points may stand twice (absorption edges): an energy equal to a point belongs to the interval
/// below.
class EnergyIndex {
public:
    EnergyIndex() = default;
    explicit EnergyIndex(std::span<const double> ascending);

    /// lo with grid[lo] < E <= grid[lo + 1]; energies outside get the first or last interval.
    int operator()(double E) const {
        const std::int64_t cell = (std::bit_cast<std::int64_t>(E) >> shift) - first; // below 0 for negative numbers too
        if (std::uint64_t(cell) >= cells) return cell < 0 ? 0 : last;
        int lo = start[std::size_t(cell)];
        lo += E > upper[std::size_t(lo)]; // mostly there is one point in a cell at most: no branch to guess wrong
        while (E > upper[std::size_t(lo)]) ++lo;
        return lo;
    }

private:
    static constexpr int shift = 47; // 32 cells for each factor of 2
    std::int64_t first = 0;
    std::uint64_t cells = 0;
    int last = 0;
    std::vector<std::int16_t> start;
    std::vector<double> upper; // end of each interval; that of the last is infinite
};
