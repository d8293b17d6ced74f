// Ionisation of the K and L shells by electrons and protons: cross-sections of every element slot, cm2 per gram of its
// substance. K shells count from Z 11, L shells from Z 30.
#include "constants/calculation.h"
#include "constants/element_blocks.h"
#include "constants/elements.h"
#include "constants/masses.h"
#include "platform/files/log.h"
#include "platform/files/stop.h"
#include "shell/numerics/bessel.h"
#include "shell/numerics/interpolation.h"
#include "shell/numerics/quadrature.h"
#include "tables/proton_ionisation.h"
#include <cmath>
#include <numbers>

namespace {

constexpr double avogadro = 0.6023; // barn per atom to cm2/g, times the atomic weight

constexpr BlockTable lShellTable = {"esls.tab",
                                    0.001,
                                    1000,
                                    {"***SIEKL) (L-ион) *****", "Нет элемента в esls.tab"},
                                    {"***SIEKL) (L-ион) *****", "Непр. ввод сеч-я из esls.tab"}};

/// K-shell ionisation by electrons, barn (Kolbenstvedt), lowered towards the threshold U.
double electronKShell(double E, double U, double Z) {
    if (E <= U) return 0;
    double u = U / electronMass, t = E / electronMass, gamma2 = (1 + t) * (1 + t), beta2 = t * (t + 2) / gamma2;
    double distant = 0.275 / (u * beta2) * (std::log(1.19 * t * (t + 2) / u) - beta2);
    double close =
        0.99 / (u * beta2) * (1 - u / t * (1 - t * t / (2 * gamma2) + (2 * t + 1) / gamma2 * std::log(t / u)));
    double cross = distant + close;
    auto lowerBelow = [&](double n) {
        if (E < n * U) cross *= std::exp(100 / Z * (E - n * U));
    };
    if (Z < 60)
        for (double n : {7, 5, 3}) lowerBelow(n);
    else
        for (double n : {6, 4}) lowerBelow(n);
    return E < 2 * U ? cross * E / (2 * U) : cross;
}

/// The curve of a proton energy grid is joined from two pieces: the universal function of eta below eta = 10, a
/// formula above. These corrections of the last points of the first piece, and of the formula, make them meet.
struct Junction {
    int to;                // largest Z of the row
    int points;            // last points of the universal function that are corrected
    double slope;          // by the factor 1 + slope k, k = 1 for the first of them
    int kink;              // beyond this k also
    double kinkSlope;      // kinkSlope (k - kink)
    double formulaDivisor; // formula times 1 + exp(-gamma^2 / (divisor Z)); 0: as it is
    double factor(int k) const { return 1 + slope * k + (k > kink ? kinkSlope * (k - kink) : 0); }
};
constexpr Junction kJunctions[] = {
    {19, 7, -0.025, 99, 0, 0.05},  {27, 7, -0.02, 6, -0.02, 0.025}, {30, 7, -0.015, 99, 0, 0.025},
    {38, 5, -0.01, 99, 0, 0.02},   {44, 3, -0.03, 99, 0, 0.01},     {49, 3, -0.03, 99, 0, 0.025},
    {55, 0, 0, 99, 0, 0.03},       {60, 0, 0, 99, 0, 0.04},         {65, 5, 0.02, 99, 0, 0.05},
    {70, 5, 0.025, 99, 0, 0.06},   {75, 7, 0.025, 99, 0, 0.07},     {82, 9, 0.03, 6, 0.03, 0.08},
    {87, 5, 0.035, 3, 0.035, 0.1}, {94, 7, 0.04, 4, 0.04, 0.1},     {100, 9, 0.05, 4, 0.04, 0}};

const Junction &kJunction(int Z) {
    return *std::find_if(std::begin(kJunctions), std::end(kJunctions), [&](auto &row) { return Z <= row.to; });
}

/// Reduced proton energy: 1 at the speed of the shell's electrons.
double reducedEnergy(double E, double U) { return 5.4462e-4 * E / U; }

/// Universal function of the K shell divided by U^2, barn. Nothing outside the table.
std::optional<double> universal(double E, double U) {
    constexpr auto column = [](int k) {
        std::array<double, std::size(tables::proton_ionisation)> values{};
        for (std::size_t i = 0; i < values.size(); ++i) values[i] = tables::proton_ionisation[i][k];
        return values;
    };
    static constexpr auto eta = column(0), F = column(1);
    auto value = LINTX(reducedEnergy(E, U), eta, F);
    if (value) *value /= 1e6 * U * U;
    return value;
}

struct Proton {
    double gamma2, beta2;
    explicit Proton(double E)
        : gamma2((E / protonMass + 1) * (E / protonMass + 1))
        , beta2(1 - 1 / gamma2) {}
    /// Part of both formulas that the collisions with free electrons give.
    double freeElectrons(double U) const {
        double x = 2 * (gamma2 - 1) * electronMass / U;
        return (x + beta2 * std::log(x) - 1) / (gamma2 - 1);
    }
};

double protonKShellFormula(double E, double U, int Z) {
    Proton p(E);
    double u = U / electronMass;
    double cross =
        0.4997 / p.beta2 * (p.freeElectrons(U) + 0.564 / u * (std::log(1.274 * (p.gamma2 - 1) / u) - p.beta2));
    double divisor = kJunction(Z).formulaDivisor;
    if (divisor > 0 && p.gamma2 / (divisor * Z) < 10) cross *= 1 + std::exp(-p.gamma2 / (divisor * Z));
    return cross;
}

/// Distant collisions of protons with the L shell: integral over the energy transfer, from U to E.
double distantLShell(double E, double U) {
    Proton p(E);
    auto transfer = [&](double e) {
        double y = e / (std::sqrt(p.beta2 * p.gamma2) * std::sqrt(2 * electronMass * U)), s = std::sqrt(U / (e - U));
        double K0 = DBESS_K0(y), K1 = DBESS_K1(y), pi = std::numbers::pi;
        double G = std::exp(-8 * s * (pi / 2 - std::atan(s))) / (1 - std::exp(-4 * pi * s)) * std::pow(U / e, 5) *
                   (e / U + 6 + 8 * U / e);
        return G * (y * K0 * K1 / p.beta2 - 0.5 * y * y * (K1 * K1 - K0 * K0)) / e;
    };
    double sum = 0, from = 1;
    for (double to : {2, 4, 6, 10, 20, 50, 100}) {
        if (E <= to * U) break;
        sum += DGAUSS(from * U, to * U, transfer, 0.01, from < 10 ? Subdivision::equal : Subdivision::geometric);
        from = to;
    }
    return sum + DGAUSS(from * U, E, transfer, from < 100 ? 0.01 : 0.03,
                        from < 6 ? Subdivision::equal : Subdivision::geometric);
}

/// S(j) becomes the straight line between its neighbours.
void straighten(const Column &E, Column &S, int j) {
    S[j] = S[j + 1] + (S[j - 1] - S[j + 1]) * (E[j + 1] - E[j]) / (E[j + 1] - E[j - 1]);
}

/// Smooths the curve up to the energy `to`, where the universal function is coarse.
void smoothLow(const Column &E, Column &S, double to) {
    int points = int(std::upper_bound(E, E + gridPoints - 2, to) - E);
    if (points <= 3) return;
    for (int pass = 0; pass < 2; ++pass) {
        for (int j = 1; j <= points; ++j)
            if (S[j - 1] > 0) straighten(E, S, j);
        for (int j = points - 2; j >= 1 && S[j - 1] > 0; --j) straighten(E, S, j);
    }
}

/// Cross-section of one proton curve, barn: `share` times the universal function up to eta = 10, then the formula.
/// The last `corrected` points below are multiplied by correction(k), k = 1 for the first of them.
/// Returns the first point of the formula, gridPoints if there is none.
template <class Correction, class Formula> int protonCurve(const Column &E, Column &S, double A, double U, double share,
                                                           int corrected, Correction correction, Formula formula) {
    int first = gridPoints;
    for (int m = 0; m < gridPoints; ++m) {
        S[m] = 0;
        if (E[m] < (1 + A) * U / A) continue;
        if (reducedEnergy(E[m], U) < 10) {
            S[m] = share * universal(E[m], U).value_or(0); // nothing below the table
            continue;
        }
        first = std::min(first, m);
        S[m] = formula(E[m], first > 0 ? E[first - 1] : E[m]);
    }
    if (first < gridPoints)
        for (int k = 1; k <= corrected; ++k)
            if (int m = first - corrected + k - 1; m >= 0) S[m] *= correction(k);
    return first;
}

void protonKShell(const Column &E, Column &S, int Z, double A, double U) {
    const Junction &junction = kJunction(Z);
    int first = protonCurve(
        E, S, A, U, 1, junction.points, [&](int k) { return junction.factor(k); },
        [&](double energy, double) { return protonKShellFormula(energy, U, Z); });
    if (first < gridPoints)
        for (int j = std::max(first - 10, 0) + 1; j < std::min(first + 12, gridPoints - 1); ++j) straighten(E, S, j);
    smoothLow(E, S, 50 * U);
}

void protonLShell(const Column &E, Column &S, int Z, double A, double U) {
    auto correction = [&](int k) {
        double factor = 1 - (Z > 45 ? 0.015 : 0.02) * k;
        return k == 5 && Z < 40 ? factor * Z / (1 + Z) : factor;
    };
    auto formula = [&](double energy, double before) {
        double cross = 1.995 / Proton(energy).beta2 * Proton(energy).freeElectrons(U) +
                       1.02e9 / (Z * Z) * distantLShell(energy, U);
        if (Z > 33) cross *= 1 - 0.1 * before / energy * std::sqrt(Z / 30.);
        return cross * (Z < 46 ? 1 : Z < 55 ? 0.95 : Z < 70 ? 51. / Z : 56. / Z);
    };
    protonCurve(E, S, A, U, 4, 5, correction, formula);
    smoothLow(E, S, 10 * U);
}

/// Which slots have the shell, and the lowest and highest binding energy of each substance.
void fillIndex(const Constants &c, ShellIndex &index, int lowestZ, double ElementShells::*binding) {
    for (int i = 0; i < c.KCB; ++i) {
        auto [first, last] = c.slots(i);
        index.first[i] = first + 1;
        for (int slot = first; slot < last; ++slot) {
            int Z = int(c.element[slot][0] + 0.01);
            if (Z < lowestZ) continue;
            index.row[slot] = Z - 10;
            float U = float(elementShells(Z).*binding);
            auto &[lowest, highest] = index.range;
            lowest[i] = index.count[i]++ == 0 ? U : std::min(lowest[i], U);
            highest[i] = std::max(highest[i], U);
        }
    }
}

/// The substances get the sums of their elements.
void addUp(Constants &c) {
    for (int i = 0; i < c.KCB; ++i) {
        auto [first, last] = c.slots(i);
        for (int m = 0; m < gridPoints; ++m)
            for (int slot = first; slot < last; ++slot) {
                c.electron(ElectronQuantity::kShellElectron, i)[m] += c.kShellElectron[m][slot];
                c.electron(ElectronQuantity::lShellElectron, i)[m] += c.lShellElectron[m][slot];
                c.proton(ProtonQuantity::kShell, i)[m] += c.kShellProton[m][slot];
                c.proton(ProtonQuantity::lShell, i)[m] += c.lShellProton[m][slot];
            }
    }
}

} // namespace

void SIEKL(Calculation &calculation) {
    Constants &c = calculation.c;
    fillIndex(c, c.kShell, 11, &ElementShells::EK);
    fillIndex(c, c.lShell, 30, &ElementShells::EL3);
    if (!std::filesystem::exists(calculation.folder / lShellTable.file)) {
        calculation.log.line("SIEKL) ОШИБКА открытия esls.tab !");
        throw LabStop("  ОШИБКА открытия esls.tab в SIEKL ");
    }
    ElementBlocks lShells(calculation.folder, lShellTable, calculation.log);
    calculation.log.line("esls_tab открыли");

    const Column &E = c.TABE[0];
    int slots = c.slots(c.KCB - 1).last;
    calculation.each("SIEKL", slots, [&](int slot) {
        auto [Zreal, A, share] = c.element[slot];
        int Z = int(Zreal + 0.01);
        double perAtom = avogadro * share / A;
        Column S;
        if (c.kShell.row[slot] > 0) {
            double U = elementShells(Z).EK;
            protonKShell(E, S, Z, A, U);
            for (int m = 0; m < gridPoints; ++m) {
                c.kShellElectron[m][slot] = perAtom * electronKShell(E[m], U, Z);
                c.kShellProton[m][slot] = perAtom * S[m];
            }
        }
        if (c.lShell.row[slot] > 0) {
            auto block = lShells.block(Z);
            protonLShell(E, S, Z, A, elementShells(Z).EL3);
            for (int m = 0; m < gridPoints; ++m) {
                c.lShellElectron[m][slot] = share * *LINTX(std::min(E[m], 1000.), block.energy, block.value);
                c.lShellProton[m][slot] = perAtom * S[m];
            }
        }
    });
    addUp(c);
}
