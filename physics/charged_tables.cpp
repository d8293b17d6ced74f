#include "physics/charged_tables.h"
#include "constants/elastic.h"
#include "physics/particle.h"
#include "shell/numerics/interpolation.h"
#include "tables/proton_step.h"
#include <algorithm>
#include <array>
#include <cmath>

namespace {

using enum ElectronQuantity;

constexpr std::array protonZ{6., 13., 29., 50., 82., 100.1};
constexpr std::array protonEnergy{0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1., 2., 5., 10., 20., 50.};

/// A table's value, with the arguments held inside it.
template <class Zs, class Es, class Table> double inside(double Z, double E, const Zs &zs, const Es &es, Table &table) {
    return *LINTXY(std::clamp(Z, zs.front(), zs.back()), std::clamp(E, es.front(), es.back()), zs, es, table);
}

/// Mean 1 - cos theta of one collision by Rutherford's law with this screening constant, in units of 1 - cos theta, and
/// with Mott's ratio.
double meanTurn(double screening, const LargeTurn &mott) {
    // The law alone has known integrals, s / (screening + 1 - cos)^2 with s = sqrt(1 - cos) has the rest.
    double number = 2 / (screening * (2 + screening)), turn = std::log1p(2 / screening) - 2 / (2 + screening);
    constexpr int points = 32;
    const double step = std::log(2 / (0.01 * screening)) / points;
    for (int i = 0; i < points; ++i) {
        const double x = 2 * std::exp(-(i + 0.5) * step), law = x / ((screening + x) * (screening + x));
        const double more = step * law * (mott.ratio(x) - 1);
        number += more, turn += x * more;
    }
    return turn / number;
}

/// The screening constant that gives one collision this mean.
double screeningFor(double mean, const LargeTurn &mott) {
    double screening = mean / 8;
    for (int i = 0; i < 12; ++i) screening = std::min(screening * mean / meanTurn(screening, mott), 2.);
    return screening;
}

/// From one point of the grid to the next a proton's stopping power falls by 4 %, which a depth dose would show as
/// steps: its table gets points between them.
constexpr int protonRows = 4;

/// A function of the grid x with n - 1 points more in each interval. Where it rises it goes on without a bend: cubic
/// pieces that meet with one slope.
std::vector<double> divided(std::span<const double> x, std::span<const double> y, int n) {
    const std::size_t last = x.size() - 1;
    auto width = [&](std::size_t i) { return x[i + 1] - x[i]; };
    auto rise = [&](std::size_t i) { return (y[i + 1] - y[i]) / width(i); };
    auto slope = [&](std::size_t i) { // a harmonic mean of the rises on both sides
        if (i == 0 || i == last) return rise(i ? i - 1 : 0);
        double a = rise(i - 1), b = rise(i), wa = 2 * width(i) + width(i - 1), wb = width(i) + 2 * width(i - 1);
        return a > 0 && b > 0 ? (wa + wb) / (wa / a + wb / b) : 0;
    };
    std::vector<double> all;
    for (std::size_t i = 0; i < last; ++i) {
        double from = slope(i) * width(i), to = slope(i + 1) * width(i), whole = y[i + 1] - y[i];
        for (int k = 0; k < n; ++k) {
            double s = double(k) / n;
            all.push_back(y[i] + s * (from + s * (3 * whole - 2 * from - to + s * (from + to - 2 * whole))));
        }
    }
    all.push_back(y[last]);
    return all;
}

} // namespace

ChargedTable::ChargedTable(const Constants &c, int NB, int NP)
    : finer(NP == Particle::proton ? protonRows : 1)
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
    const Column &grid = NP == Particle::proton ? c.TABP[0] : c.TABE[0];
    auto fill = [&]<class Number>(Number ChargedRow::*column, std::span<const double> values) {
        std::vector<double> all = divided(grid, values, finer);
        rows.resize(all.size());
        for (std::size_t i = 0; i < rows.size(); ++i) rows[i].*column = Number(all[i]);
    };
    auto gather = [&](float ChargedRow::*column, const Column &values, const Column &Rn) { // integral over the path
        std::vector<double> sum{0};
        for (std::size_t i = 1; i < gridPoints; ++i)
            sum.push_back(sum.back() + (values[i - 1] + values[i]) / 2 * (Rn[i] - Rn[i - 1]));
        fill(column, sum);
    };
    fill(&ChargedRow::E, grid);
    if (NP == Particle::proton) {
        const Column &Rn = protons(ProtonQuantity::range);
        fill(&ChargedRow::Rn, Rn);
        fill(&ChargedRow::way, protons(ProtonQuantity::opticalWay));
        gather(&ChargedRow::kShell, protons(ProtonQuantity::kShell), Rn);
        gather(&ChargedRow::lShell, protons(ProtonQuantity::lShell), Rn);
        for (ChargedRow &row : rows)
            row.longest = float(row.Rn * inside(Z, row.E, protonZ, protonEnergy, tables::proton_step));
        prepareLookUps();
        return;
    }
    bool positrons = NP == Particle::positron;
    const Column &Rn = electrons(positrons ? rangePositron : rangeElectron);
    fill(&ChargedRow::Rn, Rn);
    fill(&ChargedRow::way, electrons(positrons ? opticalWayPositron : opticalWayElectron));
    const Lepton kind = positrons ? Lepton::positron : Lepton::electron;
    const Absorber absorber(c, NB - 1);
    auto turned = std::to_array(electrons(positrons ? transportPositron : transportElectron));
    for (std::size_t i = 1; i < gridPoints; ++i) {
        if (grid[i - 1] <= 2 * EMAGS) continue;
        double moment; // constants files end here, and faster particles turn, too
        GL(std::sqrt(grid[i - 1] * grid[i]), absorber, kind, {&moment, 1});
        turned[i] = turned[i - 1] + moment * (Rn[i] - Rn[i - 1]);
    }
    fill(&ChargedRow::turned, turned);
    fill(&ChargedRow::longest, electrons(positrons ? stepPositron : stepElectron));
    for (ChargedRow &row : rows) row.longest *= float(row.Rn);
    fill(&ChargedRow::collisions, electrons(positrons ? collisionsPositron : collisionsElectron));
    gather(&ChargedRow::kShell, electrons(kShellElectron), Rn);
    gather(&ChargedRow::lShell, electrons(lShellElectron), Rn);
    const Column &radiation = electrons(positrons ? radiationPositron : radiationElectron);
    for (std::size_t i = 0; i < gridPoints; ++i)
        hard.push_back({c.TABE[positrons ? 3 : 2][i] * ZA, radiation[i], positrons ? c.TABE[1][i] * ZA : 0});
    angles = AngularTable(c, NB, positrons);
    for (double E : grid) large.emplace_back(absorber, kind, E);
    for (std::size_t i = 0; i < gridPoints; ++i) {
        std::size_t next = std::max<std::size_t>(i, 1), before = next - 1;
        double rate = (turned[next] - turned[before]) / (rows[next].Rn - rows[before].Rn);
        rows[i].screening = float(screeningFor(rate * rows[i].longest / rows[i].collisions, large[i]));
    }
    prepareLookUps();
}

void ChargedTable::prepareLookUps() {
    std::vector<double> Rn, way;
    for (const ChargedRow &row : rows) Rn.push_back(row.Rn), way.push_back(1 + row.way);
    ranges = EnergyIndex(Rn), ways = EnergyIndex(way);
    for (std::size_t i = 0; i + 1 < rows.size(); ++i)
        rows[i].perE = float(1 / (rows[i + 1].E - rows[i].E)), rows[i].perRn = float(1 / (rows[i + 1].Rn - rows[i].Rn));
}
