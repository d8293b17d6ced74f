#include "physics/matter.h"
#include "physics/mean_absorption.h"
#include "shell/numerics/power_law.h"

namespace {

/// The three photon tables in a row; where they meet, the energy stands twice, as it does at an absorption edge.
void addPhotons(Medium &s, const Constants &c) {
    struct Point {
        double E, SFO, SKOMP, SPAIR;
    };
    std::vector<Point> table, points;
    int n = s.NB - 1;
    const auto &low = c.photonLow;
    const auto &middle = c.photonMiddle;
    const auto &high = c.photonHigh;
    for (int i = 0; i < low.points[n]; ++i) table.push_back({low.energy[n][i], low.photo[n][i], low.compton[n][i], 0});
    for (int i = 0; i < 23; ++i)
        table.push_back({middle.energy[i], middle.photo[n][i], middle.compton[n][i],
                         double(middle.pair[n][i]) + middle.triplet[n][i]});
    for (int i = 0; i < 21; ++i)
        table.push_back({high.energy[i], 0, high.compton[n][i], double(high.pair[n][i]) + high.triplet[n][i]});

    /// Pairs grow with a power of what the photon has above their threshold, from there on with its square.
    auto pairs = [](double E, const Point &a, const Point &b) {
        constexpr double threshold = 2 * electronMass;
        if (E <= threshold || b.E <= threshold) return 0.;
        if (a.E <= threshold) return b.SPAIR * std::pow((E - threshold) / (b.E - threshold), 2);
        return powerLaw(E - threshold, a.E - threshold, a.SPAIR, b.E - threshold, b.SPAIR);
    };
    for (std::size_t i = 0; i < table.size(); ++i) {
        const Point &b = table[i], &a = i > 0 ? table[i - 1] : b;
        for (double E : between(a.E, b.E))
            points.push_back(
                {E, powerLaw(E, a.E, a.SFO, b.E, b.SFO), powerLaw(E, a.E, a.SKOMP, b.E, b.SKOMP), pairs(E, a, b)});
        points.push_back(b);
    }

    std::vector<double> energies;
    for (const Point &p : points) energies.push_back(p.E);
    s.photonIndex = EnergyIndex(energies);
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const Point &a = points[i], &b = points[i + 1];
        double width = b.E - a.E;
        auto slope = [&](double from, double to) { return width > 0 ? (to - from) / width : 0; };
        s.photon.push_back(
            {a.E, a.SFO, slope(a.SFO, b.SFO), a.SKOMP, slope(a.SKOMP, b.SKOMP), a.SPAIR, slope(a.SPAIR, b.SPAIR)});
    }
}

} // namespace

Matter::Matter(const Constants &c)
    : constants(c)
    , EB(c.EB)
    , EBR(c.EBR)
    , EMIN(c.TABE[0][0])
    , EMAX(c.TABE[0][gridPoints - 1])
    , gridIndex(std::span(c.TABE[0]))
    , media(substanceRoom + 1) {
    Medium &nothing = media[0]; // the space in front of a target; its charged particles have an energy, too
    for (ChargedTable *table : {&nothing.electron, &nothing.positron, &nothing.proton}) table->rows.resize(gridPoints);
    const double(*slot)[3] = c.element;
    for (int NB = 1; NB <= c.KCB; ++NB) {
        Medium &s = media[std::size_t(NB)];
        s.NB = NB;
        s.RO = c.RO[NB - 1], s.volume = 1 / s.RO;
        s.vacuum = s.RO < vacuumDensity;
        s.Z = c.mixture[1][NB - 1];
        s.electron = ChargedTable(c, NB, Particle::electron);
        s.positron = ChargedTable(c, NB, Particle::positron);
        s.proton = ChargedTable(c, NB, Particle::proton);
        s.radiator = Radiator(s.Z);
        addPhotons(s, c);
        for (int i = 0; i < c.KPB[NB - 1]; ++i, ++slot)
            s.elements.emplace_back(int((*slot)[0] + 0.1), (*slot)[1], (*slot)[2]);
        s.meanAbsorption = meanAbsorption(s, c);
    }
}
