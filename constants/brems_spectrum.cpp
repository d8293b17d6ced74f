#include "constants/brems_spectrum.h"
#include "tables/brems_fit.h"
#include <algorithm>

static constexpr auto &table = tables::brems_fit; // 8 rows each of constants, factors, exponents

BremsFits::BremsFits(double Z) {
    constexpr int elements = 8;
    int row = 1;
    while (row + 1 < elements && Z > table[row + 1][0]) ++row;
    double part = (std::max(Z, 4.0) - table[row][0]) / (table[row + 1][0] - table[row][0]);
    for (std::size_t i = 0; i < fits.size(); ++i) {
        auto value = [&](int group) {
            double low = table[group * elements + row][i + 1], high = table[group * elements + row + 1][i + 1];
            return low + part * (high - low);
        };
        fits[i] = {value(0), value(1), value(2)};
    }
}

BremsFit BremsFits::at(double T) const {
    auto energies = table[0] + 1;
    std::size_t i = 0;
    while (i + 2 < fits.size() && T > energies[i + 1]) ++i;
    double part = (T - energies[i]) / (energies[i + 1] - energies[i]);
    const BremsFit &low = fits[i], &high = fits[i + 1];
    return {low.constant + part * (high.constant - low.constant), low.factor + part * (high.factor - low.factor),
            low.exponent + part * (high.exponent - low.exponent)};
}
