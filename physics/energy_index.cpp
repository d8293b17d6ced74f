#include "physics/energy_index.h"
#include <limits>

EnergyIndex::EnergyIndex(std::span<const double> ascending)
    : last(int(ascending.size()) - 2)
    , upper(ascending.begin() + 1, ascending.end()) {
    auto cell = [](double E) { return std::int64_t(std::bit_cast<std::uint64_t>(E) >> shift); };
    first = cell(ascending[0] > 0 ? ascending[0] : ascending[1]);
    cells = std::uint64_t(cell(ascending.back()) - first + 1);
    start.resize(cells);
    upper.back() = std::numeric_limits<double>::infinity();
    int lo = 0;
    for (std::size_t k = 0; k < start.size(); ++k) {
        double lowest = std::bit_cast<double>(std::uint64_t(first + std::int64_t(k)) << shift);
        while (upper[std::size_t(lo)] < lowest) ++lo;
        start[k] = std::int16_t(lo);
    }
}
