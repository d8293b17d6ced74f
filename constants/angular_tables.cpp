// Angular distributions of electrons and positrons after one transport step (Goudsmit and Saunderson 1940).
#include "constants/calculation.h"
#include "constants/columns.h"
#include "constants/elastic.h"
#include "constants/lepton.h"
#include "shell/numerics/quadrature.h"
#include "tables/deflection_angles.h"
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

constexpr int terms = 200, angles = std::size(tables::deflection_angles);
using Moments = std::array<double, terms>;

/// Cosines of the table's angles between -1 and 1, and P_(l+1) - P_(l-1) there, l from 1.
struct Legendre {
    std::array<double, angles + 2> cosine;
    double difference[angles][terms];
    Legendre() {
        cosine.front() = -1, cosine.back() = 1;
        for (int a = 0; a < angles; ++a) {
            double x = std::cos(tables::deflection_angles[a][0] * std::numbers::pi / 180), before = 1, P = x;
            cosine[a + 1] = x;
            for (int l = 1; l <= terms; ++l) {
                double next = ((2 * l + 1) * x * P - l * before) / (l + 1);
                difference[a][l - 1] = next - before;
                before = P, P = next;
            }
        }
    }
};

/// Cumulative probability at the cosines: series over the moments that are left after the step.
std::array<double, angles + 2> distribution(const Moments &left, const Legendre &legendre) {
    // The moments fall with l. (A small term does not end the series: at 90 degrees every other one is 0.)
    auto end = std::ranges::find_if(left, [](double moment) { return moment < 1e-9; });
    std::array<double, angles + 2> F{};
    for (int a = 0; a < angles; ++a) {
        double sum = std::inner_product(left.begin(), end, legendre.difference[a], legendre.cosine[a + 1] + 1);
        F[a + 1] = std::clamp(0.5 * sum, F[a], 1.0); // a series cut off leaves ripples where F is near 0
    }
    F.back() = 1;
    return F;
}

/// Finer where the distribution ends: most deflections are small.
void fillProbabilities(double (&y)[angularCosines]) {
    for (int k = 0; k <= 100; ++k) y[k] = 0.005 * k;
    for (int k = 101; k <= 300; ++k) y[k] = 0.5 + 0.002 * (k - 100);
    for (int k = 301; k <= 399; ++k) y[k] = 0.9 + 0.001 * (k - 300);
    y[400] = 1;
}

} // namespace

void FGS(Calculation &calculation) {
    Constants &c = calculation.c;
    const Column &E = c.TABE[0];
    const Legendre legendre;
    fillProbabilities(c.probability);
    std::vector<Absorber> absorbers;
    for (int nb = 0; nb < c.KCB; ++nb) {
        absorbers.emplace_back(c, nb);
        double ratio = std::pow(c.EMAGS / c.EMIGS[nb], 1.0 / (angularEnergies - 1));
        c.Eo[0][nb] = c.EMIGS[nb];
        for (int j = 1; j < angularEnergies - 1; ++j) c.Eo[j][nb] = c.Eo[j - 1][nb] * ratio;
        c.Eo[angularEnergies - 1][nb] = c.EMAGS;
    }

    calculation.eachSubstanceAnd("FGS", angularEnergies, [&](int nb, int j) {
        for (Lepton kind : leptons) {
            bool electron = kind == Lepton::electron;
            const Column &range = c.electron(columnsOf(kind).range, nb), &loss = c.electron(columnsOf(kind).loss, nb);
            double T = c.Eo[j][nb], R = quadratic(T, E, range);
            double step = R * linear(T, E, c.electron(columnsOf(kind).step, nb)), end = quadratic(R - step, range, E);
            (electron ? c.stepElectron : c.stepPositron)[j][nb] = step;

            Moments path{}, moments;
            for (auto [node, weight] : gaussRule) {
                double along = end + node * (T - end);
                GL(along, absorbers[nb], kind, moments);
                double way = weight * (T - end) / quadratic(along, E, loss);
                for (int l = 0; l < terms; ++l) path[l] += way * moments[l];
            }
            for (double &p : path) p = p < 150 ? std::exp(-p) : 0;

            auto F = distribution(path, legendre);
            auto &cosines = electron ? c.angularElectron : c.angularPositron;
            cosines[0][j][nb] = -1, cosines[angularCosines - 1][j][nb] = 1;
            for (int k = 1; k < angularCosines - 1; ++k)
                cosines[k][j][nb] = *LINTX(c.probability[k], F, legendre.cosine);
        }
    });
}
