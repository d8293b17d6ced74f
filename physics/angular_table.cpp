#include "physics/angular_table.h"
#include <algorithm>
#include <array>
#include <cmath>

AngularTable::AngularTable(const Constants &c, int NB, bool positron)
    : energies(angularEnergies) {
    std::size_t n = std::size_t(NB) - 1;
    auto &cosines = positron ? c.angularPositron : c.angularElectron;
    for (std::size_t j = 0; j < angularEnergies; ++j) energies[j] = c.Eo[j][n];
    index = EnergyIndex(energies);

    // Beyond the angle at `rarest` one collision makes nearly all of the turn: the chance of a larger one falls as
    // 1/turn.
    std::array<std::array<double, angularCosines>, angularEnergies> turns;
    for (std::size_t j = 0; j < angularEnergies; ++j) {
        for (std::size_t k = 0; k < angularCosines; ++k) turns[j][k] = 1 - cosines[k][j][n];
        double mean = c.probability[rarest] * turns[j][rarest] * std::log(2 / turns[j][rarest]);
        for (std::size_t k = rarest + 1; k < angularCosines; ++k)
            mean += (turns[j][k] + turns[j][k - 1]) / 2 * (c.probability[k] - c.probability[k - 1]);
        for (double &turn : turns[j]) turn /= mean;
    }
    for (std::size_t j = 0; j + 1 < angularEnergies; ++j)
        for (std::size_t k = 0; k < angularCosines; ++k) pairs.push_back({float(turns[j][k]), float(turns[j + 1][k])});
}

double AngularTable::sample(double E, Random &random) const {
    double drawn = 1 - random.RANDD(), y = std::max(drawn, 0.005);
    double place = std::max({200 * y, 500 * y - 150, 1000 * y - 600}); // as the table's probabilities
    int k = std::min(int(place), angularCosines - 2), j = index(E);
    double from = energies[std::size_t(j)], to = energies[std::size_t(j) + 1];
    const Pair *pair = &pairs[std::size_t(j * angularCosines + k)];
    double low = pair[0].low + (place - k) * (pair[1].low - pair[0].low);
    double high = pair[0].high + (place - k) * (pair[1].high - pair[0].high);
    return y / drawn * (low + (E - from) / (to - from) * (high - low));
}
