#include "constants/absorber.h"
#include "tables/mean_excitation.h"
#include <cmath>

static Absorber::DensityEffect densityEffect(double I, double plasmaEnergy, double RO) {
    double C = 2 * std::log(plasmaEnergy / I) - 1, c = std::abs(C);
    if (RO < 0.03) { // gas
        double X0 = c >= 13.804 ? 0.326 * c - 2.5
                    : c >= 11.5 ? 2.0
                    : c >= 11   ? 1.9
                    : c >= 10.5 ? 1.8
                    : c >= 10   ? 1.7
                                : 1.6;
        return {C, X0, c >= 12.25 ? 5.0 : 4.0};
    }
    if (I < 1e-4) return {C, c >= 3.681 ? 0.326 * c - 1 : 0.2, 2};
    return {C, c >= 5.215 ? 0.326 * c - 1.5 : 0.2, 3};
}

Absorber::Absorber(const Constants &c, int nb)
    : RO(c.RO[nb])
    , ZA(c.mixture[0][nb])
    , Z(c.mixture[1][nb]) {
    double logarithm = 0; // its mean gives the loss of a mixture, and its density effect must use the same
    for (auto [slot, last] = c.slots(nb); slot < last; ++slot) {
        auto [Z, A, share] = c.element[slot];
        auto &f = c.elementFunction[slot];
        Atom atom{Z, A, share, f[0], f[1], f[2], 0};
        atom.I = tables::mean_excitation[atom.number() - 1][1] * 1e-6;
        logarithm += share * (Z / A) * std::log(atom.I);
        atoms.push_back(atom);
    }
    density = densityEffect(std::exp(logarithm / ZA), 2.88e-5 * std::sqrt(RO * ZA), RO);
}
