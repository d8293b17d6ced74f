#include "physics/energy_index.h"

EnergyIndex::EnergyIndex(std::span<const double> ascending)
    : grid(ascending.begin(), ascending.end()) {
    auto cell = [](double E) { return std::int64_t(std::bit_cast<std::uint64_t>(E) >> shift); };
    last = int(grid.size()) - 2;
    first = cell(grid.front());
    start.resize(std::size_t(cell(grid.back()) - first + 1));
    int lo = 0;
    for (std::size_t k = 0; k < start.size(); ++k) {
        double lowest = std::bit_cast<double>(std::uint64_t(first + std::int64_t(k)) << shift);
        while (lo < last && grid[std::size_t(lo) + 1] < lowest) ++lo;
        start[k] = std::int16_t(lo);
    }
}
