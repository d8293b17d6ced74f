#include "physics/charged_tables.h"
#include "physics/particle.h"
#include "shell/numerics/interpolation.h"
#include "tables/angle_factor_goudsmit.h"
#include "tables/angle_factor_moliere.h"
#include "tables/angle_factor_plural.h"
#include "tables/path_factor.h"
#include "tables/proton_step.h"
#include "tables/screening_term.h"
#include <algorithm>
#include <cmath>

namespace {

using enum ElectronQuantity;

constexpr std::array screeningZ{0.999, 4., 6., 13., 29., 47., 79., 92., 100.1};
constexpr std::array screeningEnergy{0.05, 0.075, 0.1, 0.2, 0.5, 1., 2., 5., 10., 20., 50.1};
constexpr std::array pathZ{0.999, 4., 6., 8., 13., 29., 47., 79., 92., 100.1};
constexpr std::array pathEnergy{0.05, 0.075, 0.1, 0.2, 0.5, 1., 2., 3., 4., 6., 8., 10., 20., 50.1};
constexpr std::array protonZ{6., 13., 29., 50., 82., 100.1};
constexpr std::array protonEnergy{0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1., 2., 5., 10., 20., 50.};

/// A table's value, with the arguments held inside it.
template <class Zs, class Es, class Table> double inside(double Z, double E, const Zs &zs, const Es &es, Table &table) {
    return *LINTXY(std::clamp(Z, zs.front(), zs.back()), std::clamp(E, es.front(), es.back()), zs, es, table);
}

/// Correction factor of a substance and energy: the first band that holds them, else 1.
template <std::size_t N> float band(const double (&bands)[N][4], double Z, double E) {
    for (auto [from, below, energy, factor] : bands)
        if (Z >= from && Z < below && E < energy) return float(factor);
    return 1;
}

void fillScattering(std::vector<ChargedRow> &rows, const Constants &c, int NB, const Displacement &displacement) {
    int n = NB - 1;
    double Z = c.mixture[1][n], points[displacementPoints];
    for (int i = 0; i < displacementPoints; ++i) points[i] = displacement.point[i][n];
    for (std::size_t i = 0; i < rows.size(); ++i) {
        ChargedRow &row = rows[i];
        row.pathFactor = float(inside(Z, row.E, pathZ, pathEnergy, tables::path_factor));
        row.screening = float(inside(Z, row.E, screeningZ, screeningEnergy, tables::screening_term));

        double middle = i + 1 < rows.size() ? std::sqrt(row.E * rows[i + 1].E) : row.E;
        row.goudsmit = band(tables::angle_factor_goudsmit, Z, middle);
        row.plural = band(tables::angle_factor_plural, Z, middle);
        row.moliere = band(tables::angle_factor_moliere, Z, middle);

        double y = std::clamp(std::log(row.E / c.EMIGS[n]), 0.0, points[displacementPoints - 1]);
        std::size_t k = *INDECS(y, points);
        double part = (y - points[k]) / (points[k + 1] - points[k]);
        for (std::size_t size = 0; size < 3; ++size) {
            auto value = [&](auto &table) {
                return float(table[n][k][size] + part * (table[n][k + 1][size] - table[n][k][size]));
            };
            row.along[size] = value(displacement.along);
            row.aside[size] = value(displacement.aside);
        }
    }
}

} // namespace

ChargedTable::ChargedTable(const Constants &c, int NB, int NP)
    : rows(gridPoints)
    , Z(c.mixture[1][NB - 1])
    , ZA(c.mixture[0][NB - 1])
    , EMIGS(c.EMIGS[NB - 1])
    , EMAGS(c.EMAGS)
    , IK(c.kShell.range[1][NB - 1])
    , IL(c.lShell.range[1][NB - 1])
    , K4(c.mixture[3][NB - 1])
    , C7(c.scattering[NB - 1]) {
    auto electrons = [&](ElectronQuantity q) -> const Column & { return c.TABE[electronColumn(q, NB) - 1]; };
    auto protons = [&](ProtonQuantity q) -> const Column & { return c.TABP[protonColumn(q, NB) - 1]; };
    auto fill = [&](double ChargedRow::*column, const Column &values) {
        for (std::size_t i = 0; i < gridPoints; ++i) rows[i].*column = values[i];
    };
    fill(&ChargedRow::E, NP == Particle::proton ? c.TABP[0] : c.TABE[0]);
    if (NP == Particle::proton) {
        fill(&ChargedRow::Rn, protons(ProtonQuantity::range));
        fill(&ChargedRow::way, protons(ProtonQuantity::opticalWay));
        fill(&ChargedRow::kShell, protons(ProtonQuantity::kShell));
        fill(&ChargedRow::lShell, protons(ProtonQuantity::lShell));
        for (ChargedRow &row : rows)
            row.longest = row.Rn * inside(Z, row.E, protonZ, protonEnergy, tables::proton_step);
        return;
    }
    bool positrons = NP == Particle::positron;
    fill(&ChargedRow::Rn, electrons(positrons ? rangePositron : rangeElectron));
    fill(&ChargedRow::way, electrons(positrons ? opticalWayPositron : opticalWayElectron));
    fill(&ChargedRow::turned, electrons(positrons ? transportPositron : transportElectron));
    fill(&ChargedRow::longest, electrons(positrons ? stepPositron : stepElectron));
    for (ChargedRow &row : rows) row.longest *= row.Rn;
    fill(&ChargedRow::collisions, electrons(positrons ? collisionsPositron : collisionsElectron));
    fill(&ChargedRow::kShell, electrons(kShellElectron));
    fill(&ChargedRow::lShell, electrons(lShellElectron));
    const Column &radiation = electrons(positrons ? radiationPositron : radiationElectron);
    for (std::size_t i = 0; i < gridPoints; ++i)
        hard.push_back({c.TABE[positrons ? 3 : 2][i] * ZA, radiation[i], positrons ? c.TABE[1][i] * ZA : 0});
    angles = AngularTable(c, NB, positrons);
    fillScattering(rows, c, NB, positrons ? c.displacementPositron : c.displacementElectron);
}
