#include "constants/preparation.h"
#include "constants/masses.h"
#include "platform/files/log.h"
#include "shell/numerics/interpolation.h"
#include "shell/numerics/quadrature.h"
#include "tables/moliere_functions.h"
#include <array>
#include <cmath>

namespace {

/// Distribution of the share e of the available energy that one photon takes (not normalised).
double W_ANN(double e, double gamma) {
    return (gamma * gamma + 4 * gamma + 1) / e - (gamma + 1) * (gamma + 1) - 1 / (e * e);
}

constexpr int moliereAngles = std::size(tables::moliere_functions);
using MoliereColumn = std::array<double, moliereAngles>;

MoliereColumn moliereColumn(int column) {
    MoliereColumn values;
    for (int i = 0; i < moliereAngles; ++i) values[i] = tables::moliere_functions[i][column];
    return values;
}

} // namespace

void W_ANNIHIL(const std::filesystem::path &folder) {
    Log out;
    out.replace(folder / "w_annihil.txt");
    for (double T : {0.01, 0.05, 0.1, 0.2, 0.3, 0.5, 1., 5., 10., 50., 100., 500., 1000.}) {
        double gamma = (T + electronMass) / electronMass, velocity = std::sqrt((gamma - 1) / (gamma + 1));
        double lowest = (1 - velocity) / 2, highest = (1 + velocity) / 2, width = 1 - 2 * lowest;
        double norm = (gamma * gamma + 4 * gamma + 1) * std::log(highest / lowest) - width / (highest * lowest) -
                      width * (gamma + 1) * (gamma + 1);
        out.line("============================");
        out.line(" T[МэВ] =", T, "  gamma =", gamma, " COS_GR =", velocity);
        out.line("  eps_min =", lowest, " eps_max =", highest);
        out.line("  ZNAM =", norm);
        out.line("     eps         S(eps)      S(1-eps)      f(eps)      W(eps)       F(eps)");
        double sum = 0, before = lowest;
        for (int i = 0; i < 50; ++i) {
            double e = lowest + width * i / 49, S = W_ANN(e, gamma);
            if (i)
                sum += DGAUSS(
                           before, e, [&](double x) { return W_ANN(x, gamma); }, 0.01) /
                       norm;
            out.write("(1P,6(1X,E12.5))", e, S, W_ANN(1 - e, gamma), S, S / norm, sum);
            before = e;
        }
        out.line(std::string(41, '-'));
    }
    out.close();
}

void F_MOLIERE(const std::filesystem::path &folder) {
    const MoliereColumn U = moliereColumn(0), f0 = moliereColumn(1), f1 = moliereColumn(2), f2 = moliereColumn(3);
    Log out;
    out.replace(folder / "f_moliere.tab");
    std::array<double, 101> probability;
    for (int i = 0; i <= 100; ++i) probability[i] = 0.01 * i;
    out.line("!======== Значения кси через 0.01");
    out.write("(10F8.2)", probability);
    out.line("!======== Значения U Moliere");
    out.write("(10F8.2)", U);

    std::array<MoliereColumn, 25> cumulative{}; // B = 2 to 26
    out.line("!======== Значения F(U Moliere, B)");
    for (int B = 2; B <= 26; ++B) {
        auto FM1 = [&](double u) { return u * (*NKINT(u, U, f0) + *NKINT(u, U, f1) / B + *NKINT(u, U, f2) / (B * B)); };
        MoliereColumn &F = cumulative[B - 2];
        for (int i = 1; i < moliereAngles; ++i) F[i] = F[i - 1] + DGAUSS(U[i - 1], U[i], FM1, 0.01);
        double total = F.back();
        for (double &value : F) value /= total;
        out.line(B);
        out.write("(10F8.5)", F);
    }
    out.line("!======== Зависимость U Moliere от кси");
    for (int B = 2; B <= 26; ++B) {
        std::array<double, 99> angles;
        for (int i = 0; i < 99; ++i) angles[i] = *LINTX(probability[i + 1], cumulative[B - 2], U);
        out.line(B);
        out.write("(10F8.5)", angles);
    }
    out.close();
}

void moliereSteps(const std::filesystem::path &file) {
    Log out;
    out.replace(file);
    for (const char *line : {" MIN and MAX the length of the step electrons onMoliere distribution",
                             " Smin (g/cm^2)- min length of the step", " Smax (g/cm^2)- max length of the step",
                             " OM0min- number of scattrs on Smin", " OM0max- number of scattrs on Smax"})
        out.line(line);
    struct {
        const char *title;
        double Z, A;
    } elements[] = {{"                   C  a  r  b  o  n", 6, 12},
                    {"                   A l u  m i n u m", 13, 27},
                    {"                   C  o  p  p  e  r", 29, 63.54},
                    {"                   T    i    n", 50, 118.6},
                    {"                   L   e   a   d", 82, 207.2}};
    for (auto [title, Z, A] : elements) {
        out.line(std::string(50, '-'));
        out.line(title);
        out.line(" E (MeV)   Smin        OM0min      Smax       OM0max");
        for (double T : {0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1., 2., 5., 10., 20., 50., 100.}) {
            double pBeta = T * (T + 2 * electronMass) / (T + electronMass), pBeta2 = pBeta * pBeta;
            double b2 = pBeta / (T + electronMass) + 1.7795e-4 * Z * Z;
            double perPath = std::cbrt(Z) * 6702.33 * (Z + 1) / (A * b2); // elastic collisions per g/cm2
            double longest =
                6.38 * A * pBeta2 / (Z * (Z + 1) * std::log(42771.73 * pBeta2 / (std::pow(Z, 2 / 3.) * b2)));
            out.write("(F7.2,1P,4(1X,E11.4))", T, 20 / perPath, 20.0, longest, longest * perPath);
        }
    }
    out.close();
}
