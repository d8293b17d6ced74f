#include "constants/report.h"
#include "constants/absorber.h"
#include "constants/lepton.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "shell/numerics/interpolation.h"
#include "tables/proton_step.h"
#include <cmath>

namespace {

using enum ElectronQuantity;

void dashes(Log &out) { out.write("(79('-'))"); }
void stars(Log &out) { out.write("('*',77X,'*')"); }

/// Value of a column at another column's x; far off when x lies outside.
double QUIPL(const Column &arguments, const Column &values, double x) {
    return LINTX(x, arguments, values).value_or(-1e10);
}

/// One line of the table for each energy; row(i) gives its numbers.
template <class Row> void table(Log &out, Format format, int rows, Row row) {
    for (int i = 0; i < rows; ++i) out.write(format, row(i));
}

/// Weight of the smallest molecule with whole numbers of atoms; of 100 atoms where the shares fit none.
double moleculeWeight(const Constants &c, int first, int last) {
    double fewest = 1, all = 0; // atoms in a unit of weight: of the rarest element, of all
    for (int e = first; e < last; ++e) {
        double atoms = c.element[e][2] / c.element[e][1];
        fewest = std::min(fewest, atoms), all += atoms;
    }
    for (int n = 1; n <= 6; ++n) {
        bool whole = n * all / fewest < 200;
        for (int e = first; e < last; ++e) {
            double atoms = n / fewest * c.element[e][2] / c.element[e][1];
            whole &= std::abs(atoms - std::round(atoms)) < 0.05;
        }
        if (whole) return n / fewest;
    }
    return 100 / all;
}

void composition(Log &out, const Constants &c, int m) {
    auto [first, last] = c.slots(m);
    std::string name = from1251(std::string(c.namesb[m], sizeof c.namesb[m]));
    dashes(out);
    if (c.KPB[m] == 1) {
        out.write("(25X,'S I M P L E    S U B S T A N C E')");
        out.write("(33X,A20)", name);
        out.write("(10X,'Z = ',F6.1,5X,'A = ',F9.4,5X,'Density (g/cm3) = ',E12.5)", c.element[first][0],
                  c.element[first][1], c.RO[m]);
    } else {
        out.write("(23X,'C O M P O U N D    S U B S T A N C E')");
        out.write("(33X,A20)", name);
        out.write("(25X,'Density (g/cm3) = ',E12.5)", c.RO[m]);
        double weight = moleculeWeight(c, first, last), Zeff = 0;
        for (int e = first; e < last; ++e) {
            auto [Z, A, share] = c.element[e];
            Zeff += Z * share;
            out.write("(10X,I2,'   Z = ',F6.1,'( *',F6.2,') ,',5X,'A = ',F9.4,' ,  ',5X,'D = ',F7.4)", e - first + 1, Z,
                      weight * share / A, A, share);
        }
        dashes(out);
        double ZA = c.mixture[0][m];
        out.write("(10X,'Zeff ( Sum: Z(i)*D(i) ) = ',E12.5)", Zeff);
        out.write("(10X,'(Z/A)eff ( Sum: D(i)*Z(i)/A(i) ) = ',E12.5)", ZA);
        out.write("(10X,'Aeff ( Zeff/(Z/A)eff ) = ',E12.5)", Zeff / ZA);
        out.write("(10X,'< Z > = Sum(Dj*Zj**2/Aj)/Sum(Dj*Zj/Aj) = ',E12.5)", c.mixture[1][m]);
    }
    dashes(out);
    out.write("(2X,'Goudsmit-Saunderson: Emin[MeV] =',E10.4,'  Emax[MeV] =',E10.4)", c.EMIGS[m], c.EMAGS);
}

struct ShellTexts {
    const char *title, *count, *lowest, *highest, *numbers;
};
constexpr ShellTexts kTexts = {
    "--------------------- K-ionization ---------------",
    "  Number elements for Ionization (Z > 10) =", "IKmin [MeV]=", ",  IKmax [MeV]=", "Numbers elements with Z > 10 :"};
constexpr ShellTexts lTexts = {
    "--------------------- L-ionization ---------------",
    "  Number elements for Ionization (Z > 29)=", "ILmin [MeV]=", ",  ILmax [MeV]=", "Number elements with Z > 29 :"};

void innerShell(Log &out, const Constants &c, int m, const ShellIndex &shell, const ShellTexts &texts) {
    out.line(texts.title);
    out.line(texts.count, shell.count[m]);
    if (shell.count[m] == 0) return;
    out.line(texts.lowest, shell.range[0][m], texts.highest, shell.range[1][m]);
    out.line(texts.numbers);
    out.write("(10(I5))", std::span(shell.row + shell.first[m] - 1, c.KPB[m]));
    out.line("Number first element in massif P1=", shell.first[m]);
}

/// Corrections of the displacement at 32 energies. Zmax is the longest step there, ds.
void displacements(Log &out, const Constants &c, int m, const Displacement &d, const Column &Rn, const Column &step) {
    dashes(out);
    out.write("(35X,' ln(E/EMIGS)')");
    double points[displacementPoints];
    for (int j = 0; j < displacementPoints; ++j) points[j] = d.point[j][m];
    out.write("(8(E9.4,1X))", points);
    dashes(out);
    out.line("E-Energy[EGMIN-EGMAX] for correction in longitudinal and lateral displacements");
    out.line("Zmax- MAX size length for correction in longitudinal and lateral displacements");
    out.line("        Az- correction for longitudinal displacements");
    out.line("        Ar- correction for lateral displacements");
    out.line("        Sizes S: 1- S=0; 2- S=Zmax/2; 3- S=Zmax");
    dashes(out);
    out.write("(2X,'E, MeV   Zmax, g/cm^2   Az1     Az2     Az3     Ar1     Ar2     Ar3')");
    for (int j = 0; j < displacementPoints; ++j) {
        double E = c.EMIGS[m] * std::exp(points[j]);
        double Zmax = QUIPL(c.TABE[0], Rn, E) * QUIPL(c.TABE[0], step, E);
        out.write("(1X,2(E9.4,2X),6(F7.4,1X))", E, Zmax, d.along[m][j], d.aside[m][j]);
    }
}

/// Ways, cross-sections and the longest steps of electrons or positrons.
void leptonSteps(Log &out, const Constants &c, int m, Lepton kind) {
    const bool electrons = kind == Lepton::electron;
    const LeptonColumns q = columnsOf(kind);
    const Column &E = c.TABE[0];
    const double ZA = c.mixture[0][m];
    if (electrons) {
        out.write("('      E      Opt way   Kat S ion   Rad kat S     Ro        Rn         ds        ds/Rn      "
                  "OM0(ds)   <1-COSu>    Sel*ds       E')");
        out.write("(5X,'MeV',18X,'cm2/g',6X,'cm2/g',5X,'g/cm2',6X,'g/cm2',6X,'g/cm2',51X,'MeV')");
    } else {
        out.write(
            "('     E       Opt way   Kat S ion   Rad kat S   S annih     Ro',9X,'Rn         ds/Rn       ds       "
            "OM0(ds)    Sel*ds       E')");
        out.write("(4X,'MeV',19X,'cm2/g',6X,'cm2/g',6X,'cm2/g     g/cm2',6X,'g/cm2',17X,'g/cm2',29X,'MeV')");
    }
    table(out, "(1P,12E11.4)", gridPoints, [&](int i) {
        auto at = [&](ElectronQuantity quantity) { return c.electron(quantity, m)[i]; };
        const double way = at(q.opticalWay), radiation = at(q.radiation), Ro = at(q.totalRange), Rn = at(q.range);
        const double step = at(q.step), ds = step * Rn, OM0 = at(q.collisions), elastic = at(q.elastic) * ds;
        const double ionisation = ZA * c.TABE[electrons ? 2 : 3][i], annihilation = ZA * c.TABE[1][i];
        const double turned = at(q.transport);
        return electrons
                   ? std::array{E[i], way, ionisation, radiation, Ro, Rn, ds, step, OM0, turned, elastic, E[i]}
                   : std::array{E[i], way, ionisation, radiation, annihilation, Ro, Rn, step, ds, OM0, elastic, E[i]};
    });
}

/// Their stopping powers and what else depends on the energy alone.
void leptonLosses(Log &out, const Constants &c, int m, Lepton kind) {
    const bool electrons = kind == Lepton::electron;
    const LeptonColumns q = columnsOf(kind);
    const Column &E = c.TABE[0];
    if (electrons) {
        out.write("(5X,'E',6X,' (dE/dx)t   (dE/dx)i   (dE/dx)r   (dE/dx)n     SIEK       SIEL      S elast   "
                  "Opt way       E')");
        out.write("(4X,'MeV      MeVcm2/g   MeVcm2/g   MeVcm2/g   MeVcm2/g     cm2/g      cm2/g      cm2/g    "
                  "+elastic     MeV')");
    } else {
        out.write("(5X,'E       (dE/dx)t   (dE/dx)i   (dE/dx)r   (dE/dx)n   <1-COSu>   S elast    Opt way       E')");
        out.write(
            "('    MeV      MeVcm2/g   MeVcm2/g   MeVcm2/g   MeVcm2/g               см2/г    +elastic      MeV')");
    }
    for (int i = 0; i < gridPoints; ++i) {
        auto at = [&](ElectronQuantity quantity) { return c.electron(quantity, m)[i]; };
        const double ionisation = at(q.ionLoss), radiation = at(q.radiativeLoss);
        const std::array losses{E[i], ionisation + radiation, ionisation, radiation, at(q.loss)};
        const std::array elastic{at(q.elastic), at(q.opticalWayElastic), E[i]};
        if (electrons)
            out.write("(1P,10E11.4)", losses, at(kShellElectron), at(lShellElectron), elastic);
        else
            out.write("(1P,9E11.4)", losses, at(q.transport), elastic);
    }
}

void leptonTables(Log &out, const Constants &c, int m, Lepton kind) {
    const bool electrons = kind == Lepton::electron;
    const LeptonColumns q = columnsOf(kind);
    dashes(out), stars(out);
    if (electrons)
        out.write("(17X,'E     L     E     K     T     R     O     N     S')");
    else
        out.write("(18X,'P     O     S     I     T     R     O     N     S')");
    stars(out);
    leptonSteps(out, c, m, kind);
    stars(out);
    leptonLosses(out, c, m, kind);
    displacements(out, c, m, electrons ? c.displacementElectron : c.displacementPositron, c.electron(q.range, m),
                  c.electron(q.step, m));
}

/// Longest step of a proton as a share of its range.
double protonStep(double meanZ, double E) {
    constexpr double Z[] = {6, 13, 29, 50, 82, 100.1},
                     energy[] = {0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1, 2, 5, 10, 20, 50};
    return *LINTXY(std::max(meanZ, 6.), std::clamp(E, 0.01, 49.99), Z, energy, tables::proton_step);
}

void protons(Log &out, const Constants &c, int m) {
    using enum ProtonQuantity;
    auto column = [&](ProtonQuantity q) -> const Column & { return c.proton(q, m); };
    auto &E = c.TABP[0], &Rn = column(range);
    double ZA = c.mixture[0][m], Z = c.mixture[1][m];
    dashes(out);
    out.write("(18X,'P      R       O        T       O       N       S')");
    stars(out);
    out.write(
        "('      E       Opt way   Kat S ion  (dE/dx)i   (dE/dx)n      Ro         Rn        ds        ds/Rn       "
        "OM0        SIEK       SIEL        E')");
    out.write("(4X,' MeV ',17X,'cm2/g',4X,'MeVcm2/g',3X,'MeVcm2/g     g/cm2',6X,'g/cm2     g/cm2',29X,'cm2/g     "
              "cm2/g       MeV')");
    table(out, "(1P,13(E11.4))", gridPoints, [&](int i) {
        double ds = protonStep(Z, E[i]) * Rn[i], beta2 = betaSquared(E[i] / protonMass);
        return std::array{E[i],
                          column(opticalWay)[i],
                          ZA * c.TABP[1][i],
                          column(ionLoss)[i],
                          column(loss)[i],
                          column(totalRange)[i],
                          Rn[i],
                          ds,
                          ds / Rn[i],
                          ds * c.mixture[3][m] / (beta2 + 1.78e-4 * Z * Z),
                          column(kShell)[i],
                          column(lShell)[i],
                          E[i]};
    });
}

void muons(Log &out, const Constants &c, int m) {
    const MuonTables &mu = c.muon;
    auto &E = mu.energy;
    dashes(out);
    out.write("(25X,'M       U        O         N        S')");
    out.write("('      E       Opt way   Kat Sion   Kat Sbrem   Kat Spar   S nuc')");
    out.write("(4X,' MeV ',17X,'cm2/g',6X,'cm2/g',6X,'cm2/g     cm2/g')");
    table(out, "(1P,6E11.4)", gridPoints, [&](int i) {
        return std::array{
            E[i],          mu.opticalWay[m][i], c.mixture[0][m] * mu.ionisation[i], mu.bremsstrahlung[m][i],
            mu.pair[m][i], mu.nuclear[m][i]};
    });
    stars(out);
    out.write(
        "('      E        Ro         Rn       (dE/dx)n   (dE/dx)t   (dE/dx)i   (dE/dx)r   (dE/dx)p  (dE/dx)nu      "
        "E')");
    out.write("(4X,' MeV ',5X,'g/cm2',6X,'g/cm2',5X,'MeVcm2/g',3X,'MeVcm2/g',3X,'MeVcm2/g',3X,'MeVcm2/g',3X,'MeVcm2/"
              "g',3X,'MeVcm2/g',4X,' MeV ')");
    table(out, "(1P,10(E11.4))", gridPoints, [&](int i) {
        return std::array{E[i],
                          mu.totalRange[m][i],
                          mu.range[m][i],
                          mu.loss[m][i],
                          mu.totalLoss[m][i],
                          mu.ionLoss[m][i],
                          mu.radiativeLoss[m][i],
                          mu.pairLoss[m][i],
                          mu.nuclearLoss[m][i],
                          E[i]};
    });
}

/// Distributions of the cosine after one step, one column for each of the 40 energies.
void angular(Log &out, const Constants &c, int m, Lepton kind) {
    bool electrons = kind == Lepton::electron;
    auto &step = electrons ? c.stepElectron : c.stepPositron;
    auto &cosines = electrons ? c.angularElectron : c.angularPositron;
    LeptonColumns q = columnsOf(kind);
    const Column &E = c.TABE[0], &Rn = c.electron(q.range, m), &turned = c.electron(q.transport, m);
    const Column &collisions = c.electron(q.collisions, m);
    std::array<double, angularEnergies> Eo, DR, OM0, left, cosine;
    for (int k = 0; k < angularEnergies; ++k) {
        Eo[k] = c.Eo[k][m], DR[k] = step[k][m];
        double Et = QUIPL(Rn, E, QUIPL(E, Rn, Eo[k]) - DR[k]);
        left[k] = Et / Eo[k];
        cosine[k] = std::exp(QUIPL(E, turned, Et) - QUIPL(E, turned, Eo[k]));
        OM0[k] = QUIPL(E, collisions, Eo[k]);
    }
    out.write("(1X,'Eo, MeV',40(F8.4,1X))", Eo);
    out.write("('DR,g/cm2',1X,40(E8.3,1X))", DR);
    out.write("('OM0(DR) ',1X,40(E8.3,1X))", OM0);
    out.write("(2X,'Et/Eo ',40(F8.4,1X))", left);
    out.write("(2X,'<COS>t',40(F8.4,1X))", cosine);
    out.write("(2X,'FIGS',8X,22('-'),' C O S I N U S ',22('-'),' C O S I N U S ',22('-'),' C O S I N U S ')");
    table(out, "(F6.4,2X,40(F8.5,1X))", angularCosines, [&](int j) {
        std::array<double, 1 + angularEnergies> row{c.probability[j]};
        for (int k = 0; k < angularEnergies; ++k) row[k + 1] = cosines[j][k][m];
        return row;
    });
    stars(out);
}

void highEnergyPhotons(Log &out, const Constants &c, int m) {
    auto &high = c.photonHigh;
    stars(out);
    out.line("                     100 - 10^6 MeV");
    out.write("('     E         S compt     S pair    S tripl    S tout')");
    out.write("(3X,' MeV         cm2/g      cm2/g      cm2/g      cm2/g')");
    table(out, "(1P,E11.5,2X,4(E10.4,1X))", 21, [&](int p) {
        return std::array{high.energy[p], high.compton[m][p], high.pair[m][p], high.triplet[m][p], high.total[m][p]};
    });
}

} // namespace

void photonTables(const Constants &c, int m, Log &out) {
    auto &low = c.photonLow;
    auto &middle = c.photonMiddle;
    dashes(out);
    out.write("(23X,'P     H     O     T     O     N     S')");
    stars(out);
    out.line("                               0.001 - 0.2 MeV");
    out.write("('     E          S phot    S compt    S coher   S abs E     S tout   S(tout+coh)')");
    out.write("(3X,' MeV         cm2/g      cm2/g      cm2/g      cm2/g      cm2/g      cm2/g')");
    table(out, "(1P,E11.5,2X,6(E10.4,1X))", low.points[m], [&](int p) {
        return std::array{low.energy[m][p],     low.photo[m][p], low.compton[m][p],      low.coherent[m][p],
                          low.absorption[m][p], low.total[m][p], low.totalCoherent[m][p]};
    });
    stars(out);
    out.line("                                0.2 - 100 MeV");
    out.write("('     E         S phot     S compt    S coher    S abs E    S pair     S tripl    S tout   "
              "S(tout+cog)')");
    out.write("(3X,' MeV         cm2/g      cm2/g      cm2/g      cm2/g      cm2/g      cm2/g      cm2/g      cm2/g')");
    table(out, "(1P,E11.5,2X,8(E10.4,1X))", 23, [&](int p) {
        return std::array{middle.energy[p],      middle.photo[m][p],      middle.compton[m][p],
                          middle.coherent[m][p], middle.absorption[m][p], middle.pair[m][p],
                          middle.triplet[m][p],  middle.total[m][p],      middle.totalCoherent[m][p]};
    });
}

void CONPPRI(const Constants &c, Log &out) {
    out.line("====== Constants are calculated under program CONST ======");
    out.line("                     In all Substens (KCB) =", c.KCB);
    dashes(out);
    out.write("(15X,'Emin[MeV] = ',E10.4,'   Emax[MeV] = ',E10.4)", c.TABE[0][0], c.TABE[0][gridPoints - 1]);
    out.write("(15X,'Threshold energy Ionization    -EB [MeV] = ',E10.4,/,"
              "15X,'Threshold energy Bremsstrahlung-EBR[MeV] = ',E10.4)",
              c.EB, c.EBR);
    for (int m = 0; m < c.KCB; ++m) {
        composition(out, c, m);
        innerShell(out, c, m, c.kShell, kTexts);
        innerShell(out, c, m, c.lShell, lTexts);
        for (Lepton kind : leptons) leptonTables(out, c, m, kind);
        protons(out, c, m);
        muons(out, c, m);
        dashes(out);
        out.write("('   INTEGRAL    DISTRIBUTION    G O U D S M I T - S A U N D E R S O N')");
        stars(out);
        out.line("                             E l e c t r o n s");
        angular(out, c, m, Lepton::electron);
        dashes(out);
        out.line("                               P o s i t r o n s");
        angular(out, c, m, Lepton::positron);
        photonTables(c, m, out);
        highEnergyPhotons(out, c, m);
    }
}
