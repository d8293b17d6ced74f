/*
 * Draws the deflection that many collisions make together. The constructor divides the turns of
 * each energy by their mean, so the mean passed to sample sets the scale. Turns are interpolated
 * in probability and energy, and LargeTurn draws the rarest, largest ones.
 */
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

    // Beyond the angle at `rarest` one collision makes nearly all of the turn.
    const Absorber absorber(c, NB - 1);
    std::array<std::array<double, angularCosines>, angularEnergies> turns;
    for (std::size_t j = 0; j < angularEnergies; ++j) {
        for (std::size_t k = 0; k < angularCosines; ++k) turns[j][k] = 1 - cosines[k][j][n];
        large.emplace_back(absorber, positron ? Lepton::positron : Lepton::electron, energies[j]);
        const LargeTurn::Beyond one = large[j].beyond(turns[j][rarest]);
        // The first interval is no trapezoid: it adds its probability times the average turn of a
        // single collision beyond that angle.
        double mean = c.probability[rarest] * one.turned / one.number;
        for (std::size_t k = rarest + 1; k < angularCosines; ++k)
            mean += (turns[j][k] + turns[j][k - 1]) / 2 * (c.probability[k] - c.probability[k - 1]);
        for (double &turn : turns[j]) turn /= mean;
    }
    for (std::size_t j = 0; j + 1 < angularEnergies; ++j)
        for (std::size_t k = 0; k < angularCosines; ++k) pairs.push_back({float(turns[j][k]), float(turns[j + 1][k])});
}

double AngularTable::sample(double E, double mean, Random &random) const {
    double drawn = 1 - random.RANDD(), y = std::max(drawn, 0.005);
    // The lines meet at y = 0.5 (place 100) and y = 0.9 (place 300); the floor 0.005 gives place
    // 1, that of `rarest`.
    double place = std::max({200 * y, 500 * y - 150, 1000 * y - 600}); // as the table's probabilities
    int k = std::min(int(place), angularCosines - 2), j = index(E);
    double from = energies[std::size_t(j)], to = energies[std::size_t(j) + 1];
    const Pair *pair = &pairs[std::size_t(j * angularCosines + k)];
    double low = pair[0].low + (place - k) * (pair[1].low - pair[0].low);
    double high = pair[0].high + (place - k) * (pair[1].high - pair[0].high);
    double turn = std::min(mean * (low + (E - from) / (to - from) * (high - low)), 2.);
    // A draw below 0.005 only fixes the smallest turn allowed, and the real one is drawn beyond
    // it, unless that is already 2, straight back.
    return drawn < y && turn < 2 ? large[std::size_t(j)](turn, random) : turn;
}
