// A coefficient by energy, as every flight asks for it.
#pragma once
#include "physics/energy_index.h"
#include <algorithm>
#include <array>
#include <iterator>
#include <vector>

/// Powers of the energy between the points of a table, beyond them its end values. A point may stand twice: an edge.
class EnergyTable {
public:
    EnergyTable() = default;
    EnergyTable(std::vector<double> energies, std::vector<double> values);
    template <class Energies, class Values> EnergyTable(const Energies &energies, const Values &values)
        : EnergyTable(std::vector<double>(std::begin(energies), std::end(energies)),
                      std::vector<double>(std::begin(values), std::end(values))) {}

    double operator()(double E) const {
        E = std::clamp(E, least, most);
        const auto &[from, value, slope] = rows[std::size_t(index(E))];
        return value + slope * (E - from);
    }

private:
    EnergyIndex index;
    double least = 0, most = 0;
    std::vector<std::array<double, 3>> rows;
};
