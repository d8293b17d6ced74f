#include "physics/mean_absorption.h"
#include "physics/matter.h"
#include "physics/relaxation.h"
#include <algorithm>
#include <cmath>

namespace {

/// What an electron radiates until it stops, by its energy, MeV.
EnergyTable radiatedBy(const Constants &c, int NB) {
    const Column &E = c.TABE[0], &radiation = c.TABE[electronColumn(ElectronQuantity::radiativeLossElectron, NB) - 1];
    const Column &ionisation = c.TABE[electronColumn(ElectronQuantity::ionLossElectron, NB) - 1];
    auto share = [&](std::size_t i) { return radiation[i] / (radiation[i] + ionisation[i]); };
    std::vector<double> radiated{E[0] * share(0)};
    for (std::size_t i = 1; i < gridPoints; ++i)
        radiated.push_back(radiated.back() + (E[i] - E[i - 1]) * (share(i) + share(i - 1)) / 2);
    return {E, radiated};
}

constexpr int parts = 40; // of a spectrum

/// What stays of the energy of a Compton electron (Klein and Nishina), and of a pair.
double leftByCompton(double E, const EnergyTable &radiated) {
    const double k = E / electronMass, width = std::log(1 + 2 * k) / parts;
    double all = 0, left = 0;
    for (int i = 0; i < parts; ++i) { // over the logarithm of the photon's share
        const double f = std::exp(-(i + 0.5) * width), cosine = 1 - (1 / f - 1) / k, T = E * (1 - f);
        const double weight = f * (f + 1 / f - 1 + cosine * cosine);
        all += weight, left += weight * (T - std::min(T, radiated(T)));
    }
    return left / all;
}
double leftByPair(double E, const EnergyTable &radiated) {
    const double both = E - 2 * electronMass;
    if (both <= 0) return 0;
    double lost = 0;
    for (int i = 0; i < parts; ++i) lost += 2 * radiated(both * (i + 0.5) / parts) / parts;
    return both - lost;
}

/// What stays of a photon that an atom has absorbed.
double leftByAbsorption(double E, const AbsorbingElement &element, const EnergyTable &radiated) {
    const bool inK = element.shells && E >= element.shells->EK;
    const double T = inK ? E - element.shells->EK : E;
    return E - (element.shells ? meanXRays(*element.shells, element.Z, E) : 0) - std::min(T, radiated(T));
}

} // namespace

EnergyTable meanAbsorption(const Medium &medium, const Constants &constants) {
    const EnergyTable radiated = radiatedBy(constants, medium.NB);
    std::vector<double> energies, values;
    for (std::size_t i = 0; i < medium.photon.size(); ++i) {
        const PhotonRow &row = medium.photon[i];
        // An edge stands as two points next to each other: of these one lies below it, one above.
        auto next = [&](std::size_t a, std::size_t b) {
            return b < medium.photon.size() &&
                   std::abs(medium.photon[a].from - medium.photon[b].from) < 1e-5 * row.from;
        };
        const double E = row.from, at = E * (next(i, i + 1) ? 1 - 1e-4 : i > 0 && next(i, i - 1) ? 1 + 1e-4 : 1);
        double left = row.SKOMP * leftByCompton(E, radiated) + row.SPAIR * leftByPair(E, radiated), rest = row.SFO;
        for (const AbsorbingElement &element : medium.elements) { // the last one has what the others leave
            const bool last = &element == &medium.elements.back();
            const double share = last ? rest : std::min(rest, element.coefficient(at));
            left += share * leftByAbsorption(at, element, radiated), rest -= share;
        }
        energies.push_back(E), values.push_back(left / E);
    }
    return {energies, values};
}
