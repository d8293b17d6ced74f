// What crosses the planes of a FLUX task, and what stays between them.
#include "labs/flux/report.h"
#include "constants/units.h"
#include "scoring/plane_tables.h"
#include "scoring/target_report.h"

using S = FluxScores;

namespace {

const std::string dashes67(67, '-');

/// Legends of the tables for a kind of particles. A text that is missing stands for a line across.
struct Kind {
    int NP;
    std::vector<const char *> forward, back;
};

const Kind kinds[] = {
    {Particle::electron,
     {"  Nf(z)- число электронов, движущихся вперед", "  Ef(z)- их полная энергия", "   <Ef>- их средняя энергия",
      nullptr, "  Nf(z)- Number of electrons moving forward", "  Ef(z)- their full energy",
      "   <Ef>- their average energy"},
     {"  Nb(z)- число электронов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия",
      nullptr, "  Nb(z)- Number of electrons moving back", "  Eb(z)- their full energy",
      "   <Eb>- their average energy"}},
    {Particle::positron,
     {" Nf(z)- число позитронов, движущихся вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of positrons moving forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {"  Nb(z)- число позитронов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия",
      "   Ф(z)- распределение флюенса позитронов по Z", nullptr, "  Nb(z)- Number of positrons moving back",
      "  Eb(z)- their full energy", "   <Eb>- their average energy",
      "   Ф(z)- distribution fluence of positrons on Z"}},
    {Particle::photon,
     {" Nf(z)- число фотонов, летящих вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of photons flying forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {" Nb(z)- число фотонов, летящих назад", " Eb(z)- их полная энергия", "  <Eb>- их средняя энергия",
      "  Ф(z)- распределение флюенса фотонов по Z", nullptr, "  Nf(z)- Number of photons flying back",
      "  Eb(z)- their full energy", "   <Eb>- their average energy", "   Ф(z)- distribution fluence of photons on Z"}},
    {Particle::proton,
     {" Nf(z)- число протонов, движущихся вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of protons moving forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {"  Nb(z)- число протонов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия", nullptr,
      "  Nb(z)- Number of protons moving back", "  Eb(z)- their full energy", "   <Eb>- their average energy"}},
};

class DepthReport : TargetReport<FluxTask, FluxScores> {
public:
    using TargetReport::TargetReport;

    void write();

private:
    void crossings(const Kind &kind, bool forward, bool withFluence);
    void depth();
    void dose();
    void charge();
    void protonDepth();
};

void DepthReport::write() {
    log.write("(18X,'I N T E G R A L ',15X,'R E S U L T S')");
    rule(log, '=');
    for (const Kind &kind : kinds) {
        const bool electrons = kind.NP == Particle::electron, protons = kind.NP == Particle::proton;
        double seen = 0;
        for (int i = 0; i < NZRI; ++i) seen += scores.at(S::number, kind.NP, i).value + scores.FLZ(kind.NP, i).value;
        if (!beginTables(log, planeKind(kind.NP), seen)) continue;
        crossings(kind, true, false);
        crossings(kind, false, !electrons && !protons);
        if (electrons) depth(), dose(), charge();
        if (protons) protonDepth();
    }
    rule(log, '=');
}

constexpr Format headForward = "(/,6X,'Z',9X,'Nf(z)',6X,'+-Nf',6X,'Ef(z)',5X,'+-Ef(z)',6X,'<Ef>',5X,'+-<Ef>',/,"
                               "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]')",
                 headBack = "(/,6X,'Z',9X,'Nb(z)',6X,'+-Nb',6X,'Eb(z)',5X,'+-Eb(z)',6X,'<Eb>',5X,'+-<Eb>',/,"
                            "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]')",
                 headFluence = "(/,6X,'Z',9X,'Nb(z)',6X,'+-Nb',6X,'Eb(z)',5X,'+-Eb(z)',6X,'<Eb>',5X,'+-<Eb>',7X,'Ф(z)',"
                               "6X,'+-Ф(z)',/,"
                               "4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]',4X,'[1/cm^2]',3X,'[1/cm^2]')";

/// How many particles cross each plane in one direction, and with which energy.
void DepthReport::crossings(const Kind &kind, bool forward, bool withFluence) {
    rule(log, '-');
    for (const char *text : forward ? kind.forward : kind.back) log.line(text ? text : dashes67);
    rule(log, '-');
    log.write(forward ? headForward : withFluence ? headFluence : headBack);
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        const int number = forward ? S::number : S::numberBack, energy = forward ? S::energy : S::energyBack;
        rows.add(task.ZRI[std::size_t(i)], scores.at(number, kind.NP, i), scores.at(energy, kind.NP, i),
                 scores.meanAt(energy, kind.NP, i));
        if (withFluence) rows.add(scores.FLZ(kind.NP, i));
    }
    withFluence ? log.write("(1(1P,E12.6,1X,8(E10.4,1X)))", rows.cells)
                : log.write("(1(1P,E12.6,1X,6(E10.4,1X)))", rows.cells);
}

void DepthReport::depth() {
    const float EEL = float(t.EEL);
    rule(log, '-');
    log.line("  dE/dz- распределение поглощенной энергии в поглотителе по Z");
    log.line("   Ф(z)- распределение флюенса электронов по Z");
    log.line("Stop el-распределение по Z остановившихся электронов с E[МэВ] <", EEL);
    log.line("ID(0-z)- энергия, поглощенная от первой плоскости до z в заданном R");
    log.line(dashes67);
    log.line("  dE/dz- distribution of the absorbed energy in an absorber along Z");
    log.line("   Ф(z)- distribution fluence of electrons along Z");
    log.line("Stop el-distribution stopped electrons along Z  with E[MeV] <", EEL);
    log.line("ID(0-z)- energy absorbed from the first plane to z within given R");
    rule(log, '-');
    log.write(
        "(/,5X,'Z',10X,'dE/dz',7X,'+-',8X,'Ф(z)',5X,'+-Ф(z)',6X,'Stop el',6X,'+-',6X,'ID(0-z)',/,"
        "3X,'[cm]',7X,'[MeV/cm]',3X,'[MeV/cm]',3X,'[1/cm^2]',3X,'[1/cm^2]',4X,'[1/cm]',5X,'[1/cm]',4X,'[joule]')");
    RunningSum ID;
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        rows.add(task.ZRI[std::size_t(i)], scores.perLength(S::deposited, i), scores.FLZ(Particle::electron, i),
                 scores.perLength(S::stoppedElectrons, i), ID[i]);
        ID.add(scores.in(S::deposited, i).value * joulePerMeV);
    }
    log.write("(1(1P,E12.6,1X,7(E10.4,1X)))", rows.cells);
    log.line(dashes67);
    log.line("Energy absorbed between the planes within given R [MeV] =", float(allIntervals(S::deposited)));
    log.line("Number of electrons stopped there with E < " + formatted("(1P,E8.2)", t.EEL) + " MeV =",
             float(allIntervals(S::stoppedElectrons)));
}

/// The dose that all particles leave.
void DepthReport::dose() {
    log.line(dashes67);
    if (decays) {
        lines(log, {"dD/dt(z)- распределение мощности поглощенной дозы по толщине",
                    "          поглотителя от всех частиц. (нормировка на 1 Бк)",
                    "           Средняя в слое с заданным R вычисления данных.", dashes67,
                    "dD/dt(z)-distribution of the absorbed dose rate along Z from all",
                    "              particles. (normalizing to 1 Bq)", dashes67});
        log.write("(5X,'Z',9X,'dD/dt(z)',5X,'+-dD/dt',/,3X,'[cm]',8X,'[mcGy/s]',5X,'[mcGy/s]')");
    } else {
        lines(log, {"Dp(z) - распределение поглощенной дозы по толщине поглотителя",
                    "       от всех частиц. (нормировка на 1 частицу источника)",
                    "       Средняя по площади с заданным R вычисления данных.", dashes67,
                    "Dp(z)- distribution of the absorbed dose along Z from all particles.",
                    "               (normalizing to 1 particle of a source)", dashes67});
        log.write("(5X,'Z',11X,'Dp(z)',6X,'+-Dp(z)',/,3X,'[cm]',9X,'[mcGy]',7X,'[mcGy]')");
    }
    Rows rows;
    for (int i = 0; i < NZRI; ++i) rows.add(task.ZRI[std::size_t(i)], doseBehind(i));
    log.write("(1P,1(1X,3(E10.4,3X)))", rows.cells);
}

void DepthReport::charge() {
    rule(log, '=');
    lines(log,
          {"                   Распределения вдоль оси Z:", "       (Jz)- проекция электрического тока на ось Z (нА)",
           "       q(z)- плотность заряда (ед. эл. зар./см)", "           РАССЧИТЫВАЕТСЯ ОТ ВСЕХ ЗАРЯЖЕННЫХ ЧАСТИЦ",
           "     !!!   ВЕРНО ТОЛЬКО ПРИ АНАЛОГОВОМ МОДЕЛИРОВАНИИ   !!!", dashes67,
           "                       Distributions on Z:",
           "         projection of an electric current to an axis Z (Jz) (nA)",
           "         density of a charge (q) (elementary charge/cm)",
           "           CALCULATION FROM ALL CHARGED PARTICLES",
           "       !!!   CORRECTLY ONLY AT ANALOG MODELLING   !!!"});
    rule(log, '=');
    log.write("(6X,'Z',12X,'Jz',9X,'+-(Jz)',8X,'q(z)',8X,'+-q(z)',/,"
              "4X,'[cm]',10X,'[nA]',9X,'[nA]',6X,'[el ch/cm]',3X,'[el ch/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], scores.JZ(i) * nanoampere, scores.perLength(S::charge, i));
    log.write("(1(1P,E12.6,2X,4(E11.4,2X)))", rows.cells);
    rule(log, '-');
    const double absorbed = allIntervals(S::charge), left = scores.total(S::QOUT);
    log.line("Заряд, поглощенный между плоскостями в заданном R [ед.элем.зар.] =", float(absorbed));
    log.line("Заряд, поглощенный между плоскостями в заданном R [Кл] =", float(absorbed * elementaryCharge));
    log.line("Вылетевший из поглотителя заряд [ед. элем. заряда] =", float(left));
    log.line("Вылетевший из поглотителя заряд [Кл] =", float(left * elementaryCharge));
    log.line("           ВЕРНО ТОЛЬКО ПРИ АНАЛОГОВОМ МОДЕЛИРОВАНИИ");
    rule(log, '-');
}

void DepthReport::protonDepth() {
    const float EPL = float(t.EPL);
    rule(log, '-');
    log.line("   Ф(z)- распределение флюенса протонов по Z");
    log.line("Stop pr- распределение по Z остановившихся протонов E(МэВ) <", EPL);
    log.line(dashes67);
    log.line("   Ф(z)- distribution fluence of protons on Z");
    log.line("Stop pr- distribution stopped protons on Z  E(MeV) <", EPL);
    rule(log, '-');
    log.write("(/,5X,'Z',10X,'Ф(z)',5X,'+-Ф(z)',6X,'Stop pr',6X,'+-',/,"
              "3X,'[cm]',7X,'[1/cm^2]',3X,'[1/cm^2]',4X,'[1/cm]',5X,'[1/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], scores.FLZ(Particle::proton, i), scores.perLength(S::stoppedProtons, i));
    log.write("(1(1P,E11.5,3X,4(E10.4,3X)))", rows.cells);
    log.line("Число протонов, остановившихся между плоскостями в заданном R =", float(allIntervals(S::stoppedProtons)));
}

} // namespace

void reportDepths(const FluxHistories &run, const Transport &t, Log &log) {
    DepthReport(run.task, run.scores, t, log).write();
}
