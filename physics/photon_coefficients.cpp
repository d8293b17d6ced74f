#include "physics/photon_coefficients.h"

namespace {

/// Outside the table its first or last line goes on.
double line(const float *energy, int points, const float *value, double E) {
    int lo = 0, hi = points - 1;
    while (hi - lo > 1) {
        int middle = lo + (hi - lo) / 2;
        (E > energy[middle] ? lo : hi) = middle;
    }
    return value[lo] + (double(value[lo + 1]) - value[lo]) * (E - energy[lo]) / (double(energy[lo + 1]) - energy[lo]);
}

} // namespace

double SBGK(const Constants &c, double E, int NB, PhotonQuantity K) {
    using enum PhotonQuantity;
    int n = NB - 1;
    if (K == pair) return SBGK(c, E, NB, nuclearPair) + SBGK(c, E, NB, electronPair);

    if (E <= c.photonMiddle.energy[0]) {
        const auto &t = c.photonLow;
        auto at = [&](const float *value) { return line(t.energy[n], t.points[n], value, E); };
        switch (K) {
        case photoabsorption: return at(t.photo[n]);
        case compton: return at(t.compton[n]);
        case coherent: return at(t.coherent[n]);
        case total: return at(t.total[n]);
        case totalCoherent: return at(t.totalCoherent[n]);
        case energyAbsorption: return at(t.absorption[n]);
        default: return 0;
        }
    }
    if (E <= c.photonHigh.energy[0] || K == energyAbsorption) {
        const auto &t = c.photonMiddle;
        auto at = [&](const float *value) { return line(t.energy, 23, value, std::min<double>(E, t.energy[22])); };
        switch (K) {
        case photoabsorption: return at(t.photo[n]);
        case compton: return at(t.compton[n]);
        case nuclearPair: return at(t.pair[n]);
        case electronPair: return at(t.triplet[n]);
        case coherent: return at(t.coherent[n]);
        case total: return at(t.total[n]);
        case totalCoherent: return at(t.totalCoherent[n]);
        default: return at(t.absorption[n]);
        }
    }
    const auto &t = c.photonHigh;
    auto at = [&](const float *value) { return line(t.energy, 21, value, E); };
    switch (K) {
    case compton: return at(t.compton[n]);
    case nuclearPair: return at(t.pair[n]);
    case electronPair: return at(t.triplet[n]);
    case total:
    case totalCoherent: return at(t.total[n]);
    default: return 0;
    }
}
