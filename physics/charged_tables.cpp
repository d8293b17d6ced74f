#include "physics/charged_tables.h"
#include "physics/particle.h"
#include "shell/numerics/interpolation.h"
#include "tables/proton_step.h"
#include <algorithm>
#include <cmath>

namespace {

using enum ElectronQuantity;

constexpr std::array protonZ{6., 13., 29., 50., 82., 100.1};
constexpr std::array protonEnergy{0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1., 2., 5., 10., 20., 50.};

/// A table's value, with the arguments held inside it.
template <class Zs, class Es, class Table> double inside(double Z, double E, const Zs &zs, const Es &es, Table &table) {
    return *LINTXY(std::clamp(Z, zs.front(), zs.back()), std::clamp(E, es.front(), es.back()), zs, es, table);
}

/// Screening constant of Rutherford's law, in units of 1 - cos theta, that gives one collision the mean 1 - cos theta.
double screeningFor(double mean) {
    double low = 1e-15, high = 2;
    for (int i = 0; i < 60; ++i) {
        double x = std::sqrt(low * high); // mean of x s / (1 - s) up to 2, s uniform
        ((x * ((1 + x / 2) * std::log(1 + 2 / x) - 1)) < mean ? low : high) = x;
    }
    return low;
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
    , K1(c.kShell.range[0][NB - 1])
    , L1(c.lShell.range[0][NB - 1])
    , K4(c.mixture[3][NB - 1]) {
    auto electrons = [&](ElectronQuantity q) -> const Column & { return c.TABE[electronColumn(q, NB) - 1]; };
    auto protons = [&](ProtonQuantity q) -> const Column & { return c.TABP[protonColumn(q, NB) - 1]; };
    auto fill = [&]<class Number>(Number ChargedRow::*column, const Column &values) {
        for (std::size_t i = 0; i < gridPoints; ++i) rows[i].*column = Number(values[i]);
    };
    auto gather = [&](float ChargedRow::*column, const Column &values) { // integral over the path
        double sum = 0;
        for (std::size_t i = 1; i < gridPoints; ++i) {
            sum += (values[i - 1] + values[i]) / 2 * (rows[i].Rn - rows[i - 1].Rn);
            rows[i].*column = float(sum);
        }
    };
    fill(&ChargedRow::E, NP == Particle::proton ? c.TABP[0] : c.TABE[0]);
    if (NP == Particle::proton) {
        fill(&ChargedRow::Rn, protons(ProtonQuantity::range));
        fill(&ChargedRow::way, protons(ProtonQuantity::opticalWay));
        gather(&ChargedRow::kShell, protons(ProtonQuantity::kShell));
        gather(&ChargedRow::lShell, protons(ProtonQuantity::lShell));
        for (ChargedRow &row : rows)
            row.longest = float(row.Rn * inside(Z, row.E, protonZ, protonEnergy, tables::proton_step));
        prepareLookUps();
        return;
    }
    bool positrons = NP == Particle::positron;
    fill(&ChargedRow::Rn, electrons(positrons ? rangePositron : rangeElectron));
    fill(&ChargedRow::way, electrons(positrons ? opticalWayPositron : opticalWayElectron));
    fill(&ChargedRow::turned, electrons(positrons ? transportPositron : transportElectron));
    fill(&ChargedRow::longest, electrons(positrons ? stepPositron : stepElectron));
    for (ChargedRow &row : rows) row.longest *= float(row.Rn);
    fill(&ChargedRow::collisions, electrons(positrons ? collisionsPositron : collisionsElectron));
    gather(&ChargedRow::kShell, electrons(kShellElectron));
    gather(&ChargedRow::lShell, electrons(lShellElectron));
    const Column &radiation = electrons(positrons ? radiationPositron : radiationElectron);
    for (std::size_t i = 0; i < gridPoints; ++i)
        hard.push_back({c.TABE[positrons ? 3 : 2][i] * ZA, radiation[i], positrons ? c.TABE[1][i] * ZA : 0});
    angles = AngularTable(c, NB, positrons);

    const Column &turned = electrons(positrons ? transportPositron : transportElectron);
    for (std::size_t i = 0; i < gridPoints; ++i) {
        std::size_t next = std::max<std::size_t>(i, 1), before = next - 1;
        double rate = (turned[next] - turned[before]) / (rows[next].Rn - rows[before].Rn);
        rows[i].screening = float(screeningFor(rate * rows[i].longest / rows[i].collisions));
    }
    prepareLookUps();
}

void ChargedTable::prepareLookUps() {
    std::vector<double> Rn;
    for (const ChargedRow &row : rows) Rn.push_back(row.Rn);
    ranges = EnergyIndex(Rn);
    for (std::size_t i = 0; i + 1 < gridPoints; ++i)
        rows[i].perE = float(1 / (rows[i + 1].E - rows[i].E)), rows[i].perRn = float(1 / (rows[i + 1].Rn - rows[i].Rn));
}
