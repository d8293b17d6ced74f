// Tables that steer the steps of electrons and positrons: how long a step is, how far it turns the particle, and where
// the particle ends.
#include "constants/calculation.h"
#include "constants/columns.h"
#include "constants/elastic.h"
#include "constants/grid.h"
#include "constants/lepton.h"
#include "platform/files/log.h"
#include "platform/files/stop.h"
#include "shell/numerics/quadrature.h"
#include "tables/step_loss.h"
#include <cmath>

void SKK_DANN(Calculation &calculation) {
    Constants &c = calculation.c;
    const Column &E = c.TABE[0];
    for (int nb = 0; nb < c.KCB; ++nb) {
        double ZA = c.mixture[0][nb], Z = c.mixture[1][nb];
        for (int i = 0; i < gridPoints; ++i) {
            // One step lowers the energy by the factor exp(-1/G), to 92 to 98 %.
            double T = E[i], end = T * std::exp(-1 / lookUp(tables::step_loss, T, Z));
            for (Lepton kind : leptons) {
                const Column &range = c.electron(columnsOf(kind).range, nb);
                double step = end < E[0] ? range[i] * (1 - end / T) : range[i] - linear(end, E, range);
                c.electron(columnsOf(kind).step, nb)[i] = step / range[i];
                c.electron(columnsOf(kind).collisions, nb)[i] = step * elasticCollisions(T, ZA, Z);
            }
        }
    }
}

void CS_COS(Calculation &calculation) {
    Constants &c = calculation.c;
    const Column &E = c.TABE[0];
    std::vector<Absorber> absorbers;
    for (int nb = 0; nb < c.KCB; ++nb) absorbers.emplace_back(c, nb);

    // The mean of 1 - cos per path over the loss per path, summed up from the lowest energy.
    calculation.eachSubstanceAnd("CS_COS", gridPoints, [&](int nb, int i) {
        if (i == 0 || E[i - 1] > 2 * c.EMAGS) return;
        for (Lepton kind : leptons) {
            const Column &loss = c.electron(columnsOf(kind).loss, nb);
            double &transport = c.electron(columnsOf(kind).transport, nb)[i];
            for (auto [node, weight] : gaussRule) {
                double h = E[i] - E[i - 1], T = E[i - 1] + node * h, moment;
                GL(T, absorbers[nb], kind, {&moment, 1});
                transport += weight * h * moment / quadratic(T, E, loss);
            }
        }
    });
    for (int nb = 0; nb < c.KCB; ++nb) {
        for (Lepton kind : leptons) accumulate(c.electron(columnsOf(kind).transport, nb));
        for (int j = 0; j < displacementPoints; ++j)
            c.displacementElectron.point[j][nb] = c.displacementPositron.point[j][nb] =
                j * std::log(c.EMAGS / c.EMIGS[nb]) / (displacementPoints - 1);
    }
}

namespace {

/// Mean displacement along and across the first direction after a path S that begins at the range R, as shares of S:
/// the way along it is S (1 - turned Az / 2), with turned = the mean of 1 - cos summed up over the path.
struct Shift {
    double Az, Ar;
};

template <class Turned> Shift displacement(double S, double secondMoment, Turned turned) {
    double along = 0, aside = 0;
    for (auto [x, weight] : gaussRule) {
        double spread = 0;
        for (auto [y, share] : gaussRule) {
            double before = turned(S * x * y);
            spread += share * (1 - std::exp(-secondMoment * before)) / std::exp(-before);
        }
        double kept = std::exp(-turned(S * x));
        along += weight * kept;
        aside += weight * S * x * kept * spread;
    }
    double all = turned(S);
    return {2 * (1 - along) / all, std::sqrt(2 * aside / (all * S))};
}

void displacements(Calculation &calculation, Lepton kind, const char *step, const char *failure) {
    Constants &c = calculation.c;
    const Column &E = c.TABE[0];
    Displacement &table = kind == Lepton::electron ? c.displacementElectron : c.displacementPositron;
    std::vector<Absorber> absorbers;
    for (int nb = 0; nb < c.KCB; ++nb) absorbers.emplace_back(c, nb);

    calculation.eachSubstanceAnd(step, displacementPoints, [&](int nb, int j) {
        const Column &range = c.electron(columnsOf(kind).range, nb);
        const Column &transport = c.electron(columnsOf(kind).transport, nb);
        double T = c.EMIGS[nb] * std::exp(table.point[j][nb]), R = quadratic(T, E, range);
        double longest = R * linear(T, E, c.electron(columnsOf(kind).step, nb));
        double moments[2];
        GL(T, absorbers[nb], kind, moments);
        double secondMoment = moments[1] / moments[0], start = quadratic(R, range, transport);
        auto turned = [&](double S) { return start - quadratic(R - S, range, transport); };

        auto &Az = table.along[nb][j], &Ar = table.aside[nb][j];
        Az[0] = 1, Ar[0] = std::sqrt(secondMoment / 3);
        for (int k : {1, 2}) {
            auto [along, aside] = displacement(longest * k / 2, secondMoment, turned);
            Az[k] = along, Ar[k] = aside;
            if (along >= 0) continue;
            calculation.log.line("K,J,I,E,XZ(K,J,I):", k + 1, j + 1, nb + 1, T, along);
            throw LabStop(failure);
        }
    });
}

} // namespace

void CSZR(Calculation &calculation) { displacements(calculation, Lepton::electron, "CSZR", "ERROR! CZSR: XZ < 0"); }
void CSZRP(Calculation &calculation) { displacements(calculation, Lepton::positron, "CSZRP", "ERROR! CZSRP: XZP < 0"); }
