#include "physics/energy_table.h"
#include "shell/numerics/power_law.h"

EnergyTable::EnergyTable(std::vector<double> energies, std::vector<double> values) {
    refine(energies, values);
    index = EnergyIndex(energies), least = energies.front(), most = energies.back();
    for (std::size_t i = 0; i + 1 < energies.size(); ++i) {
        double width = energies[i + 1] - energies[i];
        rows.push_back({energies[i], values[i], width > 0 ? (values[i + 1] - values[i]) / width : 0});
    }
}
