#include "physics/angular_table.h"
#include <algorithm>
#include <cmath>

AngularTable::AngularTable(const Constants &c, int NB, bool positron)
    : energies(angularEnergies) {
    std::size_t n = std::size_t(NB) - 1;
    auto &cosines = positron ? c.angularPositron : c.angularElectron;
    for (std::size_t j = 0; j < angularEnergies; ++j) energies[j] = c.Eo[j][n];
    index = EnergyIndex(energies);
    for (std::size_t j = 0; j + 1 < angularEnergies; ++j)
        for (std::size_t k = 0; k < angularCosines; ++k)
            pairs.push_back({float(1 - cosines[k][j][n]), float(1 - cosines[k][j + 1][n])});
}

double AngularTable::sample(double E, Random &random) const {
    // Probabilities 0 to 0.5 by 0.005, to 0.9 by 0.002, to 1 by 0.001; the smallest angles are not interpolated.
    double y = std::max(random.RANDD(), 0.005001);
    double place = y < 0.5 ? 200 * y : y < 0.9 ? 500 * (y - 0.5) + 100 : std::floor(1000 * (y - 0.9)) + 301;
    int k = std::min(int(place), angularCosines - 2), j = index(E);
    double rest = place - k,
           part = (E - energies[std::size_t(j)]) / (energies[std::size_t(j) + 1] - energies[std::size_t(j)]);
    const Pair *pair = &pairs[std::size_t(j * angularCosines + k)];
    double low = pair[0].low + rest * (pair[1].low - pair[0].low);
    double high = pair[0].high + rest * (pair[1].high - pair[0].high);
    return low + part * (high - low);
}
