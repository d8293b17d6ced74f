// Photon coefficients between the points of their tables. They follow powers of the energy; a straight line over a wide
// gap lies above them: by 5 % in lead for the photons of cobalt-60, by a fifth at 12 keV.
#pragma once
#include <cmath>
#include <vector>

/// The power law through two points; a straight line where one of them is 0.
inline double powerLaw(double E, double E1, double value1, double E2, double value2) {
    if (E1 <= 0 || value1 <= 0 || value2 <= 0) return value1 + (value2 - value1) * (E - E1) / (E2 - E1);
    return value1 * std::pow(E / E1, std::log(value2 / value1) / std::log(E2 / E1));
}

/// Energies between two others, so close that straight lines will do.
inline std::vector<double> between(double E1, double E2) {
    constexpr double step = 0.05; // of the logarithm
    const int parts = E1 > 0 && E2 > E1 ? int(std::ceil(std::log(E2 / E1) / step)) : 1;
    std::vector<double> energies;
    for (int i = 1; i < parts; ++i) energies.push_back(E1 * std::pow(E2 / E1, double(i) / parts));
    return energies;
}

/// Adds such points to a table.
inline void refine(std::vector<double> &energies, std::vector<double> &values) {
    std::vector<double> E, value;
    for (std::size_t i = 0; i < energies.size(); ++i) {
        if (i > 0)
            for (double one : between(energies[i - 1], energies[i])) {
                E.push_back(one);
                value.push_back(powerLaw(one, energies[i - 1], values[i - 1], energies[i], values[i]));
            }
        E.push_back(energies[i]), value.push_back(values[i]);
    }
    energies = E, values = value;
}
