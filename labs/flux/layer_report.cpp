// Fluences in the layers of a FLUX task by energy, angle and radius.
#include "labs/flux/report.h"
#include "scoring/plane_tables.h"
#include "scoring/target_report.h"

using S = FluxScores;

namespace {

/// What the tables write of a kind of particles.
using Texts = std::vector<const char *>;
struct Kind {
    int NP;
    Format none;
    Texts spectrum, angles, radii;
    const char *summary;
};

const Kind kinds[] = {
    {Particle::electron,
     "(28X,'NO  E L E K T R O N S')",
     {"    int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to r=Rmax)",
      "                    INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {" int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to r=Rmax)",
      "                INT_Ф=int[2pi*Ф(u)SIN(u)du] from the first bound up to u"},
     {"  int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all electrons in layer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ -Total path all electrons from the first bound to r"},
     "Fluence Ф(z) [1/cm^2] electrons from distributios:"},
    {Particle::positron,
     "(28X,'NO   P O S I T R O N S')",
     {"     int[Ф(E,z)dE]=Ф(z)[1/cm^2](Average fluence from r=0 up to Rmax)",
      "                 INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                   INT_Ф=int[2pi*Ф(u)SIN(u)du] from the first bound up to u"},
     {"   int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all positrons in alayer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all positrons from the first bound to r"},
     "Fluence Ф(z) [1/cm^2] positrons from distributios:"},
    {Particle::photon,
     "(29X,'NO   P H O T O N S')",
     {"     int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "              INT_Ф=int[2pi*Ф(u)SIN(u)du] from the first bound up to u"},
     {"   int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all photons in alayer dZ",
      " INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all photons from the first bound up to r"},
     "Fluence Ф(z) [1/cm^2] photons from distributios:"},
    {Particle::proton,
     "(33X,'NO   P R O T O N S')",
     {"    int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z) [1/cm^2] (Average fluence from r=0 up to Rmax)",
      "             INT_Ф=int[2pi*Ф(u)SIN(u)du] from the first bound up to u"},
     {"  int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all protons in alayer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all protons from the first bound up to r"},
     "Fluence Ф(z) [1/cm^2] protons from distributios:"},
};

class LayerReport : TargetReport<FluxTask, FluxScores> {
public:
    using TargetReport::TargetReport;

    void write();

private:
    void slot(const Kind &kind, int p);
    RunningSum distribution(const Bins &bins, const Format &title, const Texts &legends, const Format &heading,
                            auto density, auto part);
};

void LayerReport::write() {
    log.write("(15X,'D I F F E R E N T I A L ',13X,'R E S U L T S')");
    rule(log, '=');
    for (int p = 0; p < task.slots(); ++p) {
        if (p == task.albedoSlot()) {
            log.write("(26X,A)", "АЛЬБЕДО  от всего поглотителя");
        } else {
            const FluxTask::Layer &layer = task.layers[std::size_t(p)];
            log.write("(15X,'In a layer from Z1(cm)=',E11.5,' up to Z2(cm)=',E11.5)", layer.from, layer.to);
        }
        rule(log, '*');
        for (const Kind &kind : kinds)
            if (task.scores(kind.NP)) slot(kind, p);
    }
    rule(log, '*');
}

/// density(j) in interval j, and what it adds to the running sum: part(j) of it. A last row has the last bound.
RunningSum LayerReport::distribution(const Bins &bins, const Format &title, const Texts &legends, const Format &heading,
                                     auto density, auto part) {
    RunningSum sum;
    for (int j = 0; j < bins.count(); ++j) sum.add(density(j).value * part(j));
    Rows rows;
    for (int j = 0; j <= bins.count(); ++j)
        rows.add(bins.from(j), j < bins.count() ? density(j) : Estimate{}, sum[j], sum.percent(j));
    log.write(title);
    for (const char *text : legends) log.line(text);
    rule(log, '-');
    log.write(heading);
    log.write("(1(1P,E11.5,3X,4(E10.4,3X)))", rows.cells);
    rule(log, '-');
    return sum;
}

void LayerReport::slot(const Kind &kind, int p) {
    const int NP = kind.NP;
    const bool electrons = NP == Particle::electron, protons = NP == Particle::proton;
    if (NP == Particle::positron || NP == Particle::photon || protons) rule(log, '+');
    log.write(planeKind(NP).title);
    if (NP != Particle::positron) rule(log, electrons ? '+' : '-');
    const Bins &FE = task.FE, &FT = task.FT, &FR = task.FR;
    if (scores.bin(S::PHI, NP, p, 0).value <= 0) {
        log.write(kind.none);
        rule(log, '-');
        return;
    }
    const double T = task.thickness(p), volume = T * task.S_REZALT();
    const RunningSum spectrum = distribution(
        FE, "(22X,'S P E K T R U M  OF  F L U E N C E')", kind.spectrum,
        "(5X,'E',10X,'Ф(E,z)',6X,'+-Ф(E,z)',6X,'INT_Ф    INT_Ф/INTmax',/,"
        "3X,'[MeV]',5X,'[1/cm^2*MeV] [1/cm^2*MeV]',3X,'[1/cm^2]',7X,'[%]')",
        [&](int j) { return scores.bin(S::PHI_E, NP, p, j) / (FE.width(j) * volume); },
        [&](int j) { return FE.width(j); });
    const RunningSum angles = distribution(
        FT, "(10X,'A N G U L A R   D I S T R I B U T I O N  OF  F L U E N C E')", kind.angles,
        "(5X,'u',10X,'Ф(u,z)',6X,'+-Ф(u,z)',7X,'INT_Ф    INT_Ф/INTmax',/,"
        "3X,'[deg]',5X,'[1/cm^2*str]',1X,'[1/cm^2*str]',3X,'[1/cm^2]',7X,'[%]')",
        [&](int j) { return scores.bin(S::PHI_T, NP, p, j) / (FT.solidAngle(j) * volume); },
        [&](int j) { return FT.solidAngle(j); });
    const RunningSum radii = distribution(
        FR, "(10X,'R A D I A L   D I S T R I B U T I O N  OF  F L U E N C E')", kind.radii,
        "(5X,'r',10X,'Ф(r,z)',6X,'+-Ф(r,z)',6X,'INT_Ф',5X,'INT_Ф/INTmax',/,"
        "3X,'[cm]',8X,'[1/cm^2]',5X,'[1/cm^2]',5X,'  [cm]  ',7X,'[%]')",
        [&](int j) { return scores.bin(S::PHI_R, NP, p, j) / (FR.ringArea(j) * T); },
        [&](int j) { return FR.ringArea(j) * T; });

    log.write("(1X,A)", kind.summary);
    log.write("(3X,A)", "Spectrum     Angular      Radial");
    if (protons) rule(log, '-');
    log.write("(1P,1(1X,3(E10.4,3X)))", spectrum.whole(), angles.whole(), radii.whole() / volume);
    if (!protons) rule(log, '-');
    if (!electrons) return;
    distribution(
        FR, "(2X,'R A D I A L   D I S T R I B U T I O N  OF  THE A B S O R B E D   E N E R G Y')",
        {"     int[2pi*E(r,z)rdr]*dz [MeV] -Average absorbed energy in layer dZ",
         "                  INT_E=dz*int[2pi*E(r)rdr] from the first bound up to r"},
        "(5X,'r',10X,'E(r,z)',6X,'+-E(r,z)',6X,'INT_E',5X,'INT_E/INTmax',/,"
        "3X,'[cm]',7X,'[MeV/cm^3]',3X,'[MeV/cm^3]',5X,'[MeV]',9X,'[%]')",
        [&](int j) { return scores.EABS_R(p, j) / (FR.ringArea(j) * T); }, [&](int j) { return FR.ringArea(j) * T; });
}

} // namespace

void reportLayers(const FluxHistories &run, const Transport &t, Log &log) {
    LayerReport(run.task, run.scores, t, log).write();
}
