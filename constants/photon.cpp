// Photon cross-sections of the substances, cm2/g, on three grids: 0.001 to 0.2 MeV with the absorption edges of the
// substance, 0.2 to 100 MeV, and 100 to 1e6 MeV.
#include "constants/calculation.h"
#include "constants/element_blocks.h"
#include "constants/masses.h"
#include "platform/files/log.h"
#include "platform/files/stop.h"
#include "shell/numerics/interpolation.h"
#include "tables/absorption_edges.h"
#include "tables/energy_absorption.h"
#include "tables/incoherent.h"
#include "tables/pair_ratio.h"
#include "tables/photon_element_grid.h"
#include "tables/triplet_ratio.h"
#include <cmath>

namespace {

constexpr double avogadro = 0.602205; // barn per atom to cm2/g, times the atomic weight

constexpr double lowGrid[] = {0.001, 0.0015, 0.002, 0.003, 0.004, 0.005, 0.006, 0.008, 0.01, 0.015,
                              0.02,  0.03,   0.04,  0.05,  0.06,  0.08,  0.1,   0.15,  0.2};
constexpr double middleGrid[23] = {0.2, 0.3, 0.4, 0.5, 0.6, 0.8, 1,  1.5, 2,  3,  4,  5,
                                   6,   8,   10,  15,  20,  30,  40, 50,  60, 80, 100};
constexpr double highGrid[21] = {100,  150,  200,  300,   400,   500,   600,    800,    1000,   1500,   2000,
                                 4000, 6000, 8000, 10000, 20000, 50000, 100000, 200000, 500000, 1000000};

constexpr BlockTable coherentTable = {"scoh.tab",
                                      0.001,
                                      1000,
                                      {"**** GS) ОШИБКА!", "Не найдено когерентное элемента!"},
                                      {"*** GS) (1) *****", "Непр. ввод из scoh.tab"}};
constexpr BlockTable pairTable = {"spar.tab",
                                  1.022,
                                  1000,
                                  {"**** GS) ОШИБКА!", "Не найдено ПАРЫ Я. элемента!"},
                                  {"*** GS)  *****", "Непр. ввод из spar.tab"}};
constexpr BlockTable tripletTable = {"strip.tab",
                                     2.044,
                                     1000,
                                     {"**** GS) ОШИБКА!", "Не найдено ПАРЫ ТРИ. элемента!"},
                                     {"*** GS)  *****", "Непр. ввод из strip.tab"}};

/// Klein-Nishina cross-section of one electron in units of 2 pi r_e^2.
double kleinNishina(double E) {
    double k = E / electronMass;
    return (0.5 / k - (k + 1) / (k * k * k)) * std::log(1 + 2 * k) + 2 * (k + 1) * (k + 1) / (k * k * (1 + 2 * k)) -
           (1 + 3 * k) / ((1 + 2 * k) * (1 + 2 * k));
}

/// Photoabsorption above 0.2 MeV, cm2 per gram of the substance.
double photoabsorption(const Element &element, double E) {
    auto [Z, A, share] = element;
    double L = std::log(Z), F = 1 + 0.01481 * L * L - 0.000788 * L * L * L;
    if (Z > 10)
        return 6 * std::pow(0.01 * Z, 5) * F * share / (A * E * E * E) *
               ((1.6268 - 0.0027 * Z) / (1 + 0.04173 * Z) * E * E + (1.5274 - 0.000511 * Z) / (1 + 0.01027 * Z) * E +
                (1.133 - 0.002177 * Z) / ((1 + 0.02013 * Z) * std::sqrt(E)) - 0.095 / E);
    if (E >= electronMass) return 0;
    return 278 * F * std::pow(Z / 137, 5) * share / A * std::pow(electronMass / E, 3.5);
}

/// One element's columns of the low-energy table: rows of energy (keV), photoabsorption, energy absorption (barn).
struct ElementGrid {
    const double (*rows)[4];
    int points;

    explicit ElementGrid(int Z) {
        int first = 0;
        for (int z = 1; z < Z; ++z) first += pointsOf(z);
        rows = tables::photon_element_grid + first, points = pointsOf(Z);
    }
    static int pointsOf(int Z) { return int(std::size(lowGrid)) + 2 * int(tables::absorption_edges[Z - 1][1]); }
    double energy(int j) const { return rows[j][1] * 0.001; }
};

/// The base grid with two points for every edge of the elements: at the edge, where a coefficient has its value below
/// the edge, and a millionth above.
std::vector<double> substanceGrid(const Substance &substance) {
    std::vector<double> grid(std::begin(lowGrid), std::end(lowGrid));
    for (auto &element : substance.elements) {
        auto &edges = tables::absorption_edges[int(element.Z + 0.01) - 1];
        for (int k = 0; k < int(edges[1]); ++k) {
            double edge = edges[2 + k] * 0.001;
            auto above = std::upper_bound(grid.begin(), grid.end(), edge);
            grid.insert(above, {edge, edge + edge * 1e-6});
        }
    }
    return grid;
}

class PhotonTables {
public:
    explicit PhotonTables(Calculation &calculation)
        : c(calculation.c)
        , coherent(calculation.folder, coherentTable, calculation.log)
        , pair(calculation.folder, pairTable, calculation.log)
        , triplet(calculation.folder, tripletTable, calculation.log) {}

    void fill(int i, const Substance &);

private:
    void addLow(int i, const Element &, const std::vector<double> &grid, const ElementBlock &coherent);
    void addHighEnergies(float (&sum)[21], const Element &, const ElementBlock &, const double (&ratio)[9][6]);

    Constants &c;
    ElementBlocks coherent, pair, triplet;
};

void PhotonTables::addLow(int i, const Element &element, const std::vector<double> &grid, const ElementBlock &block) {
    int Z = int(element.Z + 0.01);
    double perAtom = element.share * avogadro / element.A;
    ElementGrid own(Z);
    auto &low = c.photonLow;
    for (int p = 0, j = 0; p < int(grid.size()); ++p) {
        double E = grid[p];
        // Of the two equal energies of an edge the first is reached: its value is that below the edge.
        while (own.energy(j + 1) < E && j + 2 < own.points) ++j;
        double part = (E - own.energy(j)) / (own.energy(j + 1) - own.energy(j));
        auto at = [&](int column) {
            return own.rows[j][column] + part * (own.rows[j + 1][column] - own.rows[j][column]);
        };
        low.photo[i][p] += float(perAtom * at(2));
        low.absorption[i][p] += float(perAtom * at(3));
        low.compton[i][p] += float(perAtom * *LINTX(E, lowGrid, tables::incoherent[Z - 1]));
        low.coherent[i][p] += float(element.share * *LINTX(E, block.energy, block.value));
    }
}

/// Above 1000 MeV the cross-section follows the ratio table of its process.
void PhotonTables::addHighEnergies(float (&sum)[21], const Element &element, const ElementBlock &block,
                                   const double (&ratio)[9][6]) {
    constexpr double ratioZ[] = {1, 4, 8, 13, 29, 50, 74, 82, 92}, ratioE[] = {1000, 2000, 5000, 10000, 50000, 100000};
    auto toLast = [&](double E) { return *LINTXY(std::min(element.Z, 92.), E, ratioZ, ratioE, ratio); };
    double at1000 = element.share * block.value.back();
    for (int p = 0; p < 21; ++p) {
        double E = highGrid[p];
        sum[p] += float(E <= 1000 ? element.share * *LINTX(E, block.energy, block.value)
                                  : at1000 * toLast(std::min(E, 1e5)) / toLast(1000));
    }
}

void PhotonTables::fill(int i, const Substance &substance) {
    auto grid = substanceGrid(substance);
    auto &low = c.photonLow;
    if (grid.size() > std::size(low.energy[i])) throw LabStop(faultOf(substance));
    int points = low.points[i] = int(grid.size());
    std::copy(grid.begin(), grid.end(), low.energy[i]);

    auto &middle = c.photonMiddle;
    auto &high = c.photonHigh;
    for (auto &element : substance.elements) {
        int Z = int(element.Z + 0.01);
        auto &scattering = coherent.block(Z), &pairs = pair.block(Z), &triplets = triplet.block(Z);
        addLow(i, element, grid, scattering);
        double electrons = 0.3 * element.share * element.Z / element.A; // 2 pi r_e^2 an electron, in cm2/g
        for (int p = 0; p < 23; ++p) {
            double E = middleGrid[p];
            auto add = [&](float &sum, const ElementBlock &block) {
                sum += float(element.share * *LINTX(E, block.energy, block.value));
            };
            if (p > 0) middle.compton[i][p] += float(electrons * kleinNishina(E));
            if (p > 0) middle.photo[i][p] += float(photoabsorption(element, E));
            add(middle.coherent[i][p], scattering);
            if (E > 1.022) add(middle.pair[i][p], pairs);
            if (E > 2.044) add(middle.triplet[i][p], triplets);
            middle.absorption[i][p] +=
                float(element.share * avogadro / element.A * tables::energy_absorption[Z - 1][p]);
        }
        for (int p = 0; p < 21; ++p) high.compton[i][p] += float(electrons * kleinNishina(highGrid[p]));
        addHighEnergies(high.pair[i], element, pairs, tables::pair_ratio);
        addHighEnergies(high.triplet[i], element, triplets, tables::triplet_ratio);
    }
    middle.photo[i][0] = low.photo[i][points - 1];
    middle.compton[i][0] = low.compton[i][points - 1];

    for (int p = 0; p < points; ++p) {
        low.total[i][p] = low.photo[i][p] + low.compton[i][p];
        low.totalCoherent[i][p] = low.total[i][p] + low.coherent[i][p];
    }
    for (int p = 0; p < 23; ++p) {
        middle.total[i][p] = middle.photo[i][p] + middle.compton[i][p] + middle.pair[i][p] + middle.triplet[i][p];
        middle.totalCoherent[i][p] = middle.total[i][p] + middle.coherent[i][p];
    }
    for (int p = 0; p < 21; ++p) high.total[i][p] = high.compton[i][p] + high.pair[i][p] + high.triplet[i][p];
}

} // namespace

void GS(Calculation &calculation) {
    std::copy(std::begin(middleGrid), std::end(middleGrid), calculation.c.photonMiddle.energy);
    std::copy(std::begin(highGrid), std::end(highGrid), calculation.c.photonHigh.energy);
    PhotonTables tables(calculation);
    auto &substances = calculation.task.substances;
    calculation.each("GS", int(substances.size()), [&](int i) { tables.fill(i, substances[i]); });
}
