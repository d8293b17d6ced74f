// Deflections after the longest step of each energy (Goudsmit and Saunderson), from the constants file.
#pragma once
#include "constants/tables.h"
#include "physics/energy_index.h"
#include "physics/large_turn.h"
#include "shell/numerics/random.h"
#include <vector>

class AngularTable {
public:
    AngularTable() = default;
    AngularTable(const Constants &constants, int NB, bool positron);

    /// Samples 1 - cos theta for an energy (MeV) between the table's ends; its mean is given.
    double sample(double E, double mean, Random &random) const;

private:
    static constexpr std::size_t rarest = 1;

    struct Pair { // at an energy of the table and at the next: one look into memory gives both
        float low, high;
    };
    std::vector<double> energies;
    EnergyIndex index;
    std::vector<Pair> pairs;      // 1 - cos theta over its mean: angularCosines for each interval of energies
    std::vector<LargeTurn> large; // at each energy
};
