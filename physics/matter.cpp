#include "physics/matter.h"

namespace {

using enum ElectronQuantity;

const Column &electronTable(const Constants &c, ElectronQuantity q, int NB) {
    return c.TABE[electronColumn(q, NB) - 1];
}
const Column &protonTable(const Constants &c, ProtonQuantity p, int NB) { return c.TABP[protonColumn(p, NB) - 1]; }

std::vector<ChargedRow> electronRows(const Constants &c, int NB, bool positron) {
    auto table = [&](ElectronQuantity e, ElectronQuantity p) -> const Column & {
        return electronTable(c, positron ? p : e, NB);
    };
    std::vector<ChargedRow> rows(gridPoints);
    for (int i = 0; i < gridPoints; ++i)
        rows[std::size_t(i)] = {
            .E = c.TABE[0][i],
            .Rn = table(rangeElectron, rangePositron)[i],
            .way = table(opticalWayElectron, opticalWayPositron)[i],
            .dsRn = table(stepElectron, stepPositron)[i],
            .collisions = table(collisionsElectron, collisionsPositron)[i],
            .turned = table(transportElectron, transportPositron)[i],
            .kShell = electronTable(c, kShellElectron, NB)[i],
            .lShell = electronTable(c, lShellElectron, NB)[i],
        };
    return rows;
}

std::vector<ChargedRow> protonRows(const Constants &c, int NB) {
    std::vector<ChargedRow> rows(gridPoints);
    for (int i = 0; i < gridPoints; ++i)
        rows[std::size_t(i)] = {
            .E = c.TABP[0][i],
            .Rn = protonTable(c, ProtonQuantity::range, NB)[i],
            .way = protonTable(c, ProtonQuantity::opticalWay, NB)[i],
            .dsRn = 0,
            .collisions = 0,
            .turned = 0,
            .kShell = protonTable(c, ProtonQuantity::kShell, NB)[i],
            .lShell = protonTable(c, ProtonQuantity::lShell, NB)[i],
        };
    return rows;
}

std::vector<HardRow> hardRows(const Constants &c, int NB, bool positron) {
    double ZA = c.mixture[0][NB - 1];
    const Column &annihilation = c.TABE[1], &ionisation = c.TABE[positron ? 3 : 2];
    const Column &radiation = electronTable(c, positron ? radiationPositron : radiationElectron, NB);
    std::vector<HardRow> rows(gridPoints);
    for (int i = 0; i < gridPoints; ++i)
        rows[std::size_t(i)] = {ionisation[i] * ZA, radiation[i], positron ? annihilation[i] * ZA : 0};
    return rows;
}

/// The three photon tables in a row; where they meet, the energy stands twice, as it does at an absorption edge.
void addPhotons(Medium &s, const Constants &c) {
    struct Point {
        double E, SFO, SKOMP, SPAIR;
    };
    std::vector<Point> points;
    int n = s.NB - 1;
    const auto &low = c.photonLow;
    const auto &middle = c.photonMiddle;
    const auto &high = c.photonHigh;
    for (int i = 0; i < low.points[n]; ++i) points.push_back({low.energy[n][i], low.photo[n][i], low.compton[n][i], 0});
    for (int i = 0; i < 23; ++i)
        points.push_back({middle.energy[i], middle.photo[n][i], middle.compton[n][i],
                          double(middle.pair[n][i]) + middle.triplet[n][i]});
    for (int i = 0; i < 21; ++i)
        points.push_back({high.energy[i], 0, high.compton[n][i], double(high.pair[n][i]) + high.triplet[n][i]});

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
    , EMAGS(c.EMAGS)
    , EMIN(c.TABE[0][0])
    , EMAX(c.TABE[0][gridPoints - 1])
    , gridIndex(std::span(c.TABE[0]))
    , media(substanceRoom + 1) {
    const double(*slot)[3] = c.element;
    for (int NB = 1; NB <= c.KCB; ++NB) {
        Medium &s = media[std::size_t(NB)];
        s.NB = NB;
        s.RO = c.RO[NB - 1], s.volume = 1 / s.RO;
        s.vacuum = s.RO < 1e-5;
        s.ZA = c.mixture[0][NB - 1];
        s.Z = c.mixture[1][NB - 1];
        s.EMIGS = c.EMIGS[NB - 1];
        s.electron = electronRows(c, NB, false);
        s.positron = electronRows(c, NB, true);
        s.proton = protonRows(c, NB);
        s.hardElectron = hardRows(c, NB, false);
        s.hardPositron = hardRows(c, NB, true);
        addPhotons(s, c);
        for (int i = 0; i < c.KPB[NB - 1]; ++i, ++slot)
            s.elements.emplace_back(int((*slot)[0] + 0.1), (*slot)[1], (*slot)[2]);
    }
}
