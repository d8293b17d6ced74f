#include "labs/flux/report.h"
#include "scoring/plane_tables.h"
#include "scoring/zone_report.h"

using S = FluxScores;

namespace {

const std::string dashes67(67, '-');

/// What the report writes of a kind of particles. A text that is missing stands for a line across.
using Texts = std::vector<const char *>;
struct Kind {
    int NP;
    Format none;
    Texts forward, back; // legends of the tables along the depth
    Texts spectrum, angles, radii;
    const char *summary;
};

const Kind kinds[] = {
    {Particle::electron,
     "(28X,'NO  E L E K T R O N S')",
     {"  Nf(z)- число электронов, движущихся вперед", "  Ef(z)- их полная энергия", "   <Ef>- их средняя энергия",
      nullptr, "  Nf(z)- Number of electrons moving forward", "  Ef(z)- their full energy",
      "   <Ef>- their average energy"},
     {"  Nb(z)- число электронов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия",
      nullptr, "  Nb(z)- Number of electrons moving back", "  Eb(z)- their full energy",
      "   <Eb>- their average energy"},
     {"    int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to r=Rmax)",
      "                    INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {" int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to r=Rmax)",
      "                INT_Ф=int[2pi*Ф(u)SIN(u)du] from 0 up to u"},
     {"  int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all electrons in layer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ -Total path all electrons in alayer dZ from 0 to r"},
     "Fluence Ф(z) [1/cm^2] electrons from distributios:"},
    {Particle::positron,
     "(28X,'NO   P O S I T R O N S')",
     {" Nf(z)- число позитронов, движущихся вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of positrons moving forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {"  Nb(z)- число позитронов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия",
      "   Ф(z)- распределение флюенса позитронов по Z", nullptr, "  Nb(z)- Number of positrons moving back",
      "  Eb(z)- their full energy", "   <Eb>- their average energy", "   Ф(z)- distribution fluence of positrons on Z"},
     {"     int[Ф(E,z)dE]=Ф(z)[1/cm^2](Average fluence from r=0 up to Rmax)",
      "                 INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                   INT_Ф=int[2pi*Ф(u)SIN(u)du] from 0 up to u"},
     {"   int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all positrons in alayer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all positrons in alayer dZ from 0 to r"},
     "Fluence Ф(z) [1/cm^2] positrons from distributios:"},
    {Particle::photon,
     "(29X,'NO   P H O T O N S')",
     {" Nf(z)- число фотонов, летящих вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of photons flying forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {" Nb(z)- число фотонов, летящих назад", " Eb(z)- их полная энергия", "  <Eb>- их средняя энергия",
      "  Ф(z)- распределение флюенса фотонов по Z", nullptr, "  Nf(z)- Number of photons flying back",
      "  Eb(z)- their full energy", "   <Eb>- their average energy", "   Ф(z)- distribution fluence of photons on Z"},
     {"     int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "              INT_Ф=int[2pi*Ф(u)SIN(u)du] from 0 up to u"},
     {"   int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all photons in alayer dZ",
      " INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all photons in alayer dZ from 0 up to r"},
     "Fluence Ф(z) [1/cm^2] photons from distributios:"},
    {Particle::proton,
     "(33X,'NO   P R O T O N S')",
     {" Nf(z)- число протонов, движущихся вперед", " Ef(z)- их полная энергия", "  <Ef>- их средняя энергия", nullptr,
      " Nf(z)- Number of protons moving forward", " Ef(z)- their full energy", "  <Ef>- their average energy"},
     {"  Nb(z)- число протонов, движущихся назад", "  Eb(z)- их полная энергия", "   <Eb>- их средняя энергия", nullptr,
      "  Nb(z)- Number of protons moving back", "  Eb(z)- their full energy", "   <Eb>- their average energy"},
     {"    int[Ф(E,z)dE]=Ф(z)[1/cm^2] (Average fluence from r=0 up to Rmax)",
      "                INT_Ф=int[Ф(E)dE] from Emin up to E"},
     {"  int[2pi*Ф(u,z)SIN(u)du]=Ф(z) [1/cm^2] (Average fluence from r=0 up to Rmax)",
      "             INT_Ф=int[2pi*Ф(u)SIN(u)du] from 0 up to u"},
     {"  int[2pi*Ф(r,z)rdr]*dZ=L[cm] - Total path of all protons in alayer dZ",
      "INT_Ф=int[2pi*Ф(r)rdr]*dZ Total path all protons in alayer dZ from r=0 up to r"},
     "Fluence Ф(z) [1/cm^2] protons from distributios:"},
};

class Report {
public:
    Report(FluxHistories &run, const Transport &t, Log &log)
        : run(run)
        , task(run.task)
        , scores(run.scores)
        , t(t)
        , log(log) {}

    void write() {
        header();
        balance();
        zones();
        if (task.response.on()) response();
        integral();
        if (!task.ZRD.empty() || task.NALB > 0) differential();
        rule(log, '*');
    }

private:
    FluxHistories &run;
    const FluxTask &task;
    const FluxScores &scores;
    const Transport &t;
    Log &log;

    const int NZRI = int(task.ZRI.size());
    const bool decays = task.source->decays();
    const double histories = std::max(1., double(scores.histories));
    double out = 0; // energy that left, MeV per source particle

    double thickness(int i) const { return task.ZRI[std::size_t(i) + 1] - task.ZRI[std::size_t(i)]; }
    bool interval(int i) const { return i + 1 < NZRI; } // none begins at the last plane
    Estimate perLength(S::InInterval what, int i) const {
        return interval(i) ? scores.in(what, i) / thickness(i) : Estimate{};
    }
    Estimate fluence(int NP, int i) const { return interval(i) ? scores.FLZ(NP, i) : Estimate{}; }
    double allIntervals(S::InInterval what) const {
        double sum = 0;
        for (int i = 0; interval(i); ++i) sum += scores.in(what, i).value;
        return sum;
    }
    /// Texts under a line across, and another one behind them.
    void legend(const Texts &texts) {
        rule(log, '-');
        for (const char *text : texts) log.line(text ? text : dashes67);
        rule(log, '-');
    }

    void header();
    void emissions();
    void balance();
    void zones();
    void response();
    void writeResponse();
    void integral();
    void crossings(const Kind &kind, bool forward, bool withFluence);
    void depth();
    void dose();
    void charge();
    void protonDepth();
    void differential();
    void slot(const Kind &kind, int p);
    RunningSum distribution(const Bins &bins, const Format &title, const Texts &legends, const Format &heading,
                            auto density, auto part);
};

void Report::header() {
    log.line(" ЧИСЛО ИСТОРИЙ = ", scores.histories);
    rule(log, '=');
    log.line(" ЧИСЛО СБОЕВ KSBOJ=", t.KSBOJ);
    log.line(" Потерянная энергия при сбоях PESB[MeV/hist]:", float(t.PESB / histories));
    rule(log, '=');
    const double WNS = scores.sum(S::WNS);
    reportNorm(log, scores.histories, WNS, decays);
    if (decays) emissions();
    rule(log, '=');
    log.line("          Средняя энергия источника (МэВ) =", float(WNS > 0 ? scores.sum(S::ESRC_SUM) / WNS : 0));
    rule(log, '=');
}

/// What the decays have sent out.
void Report::emissions() {
    struct {
        Radiation kind;
        const char *title, *number, *yield;
    } const all[] = {
        {Radiation::gamma, "------ ГАММА-излучение ---------",
         "Число испущенных гамма-квантов =", "Квантовый выход гамма-излучения ="},
        {Radiation::xray, "------------- ХРИ --------------", "Число испущенных ХРИ =", "Квантовый выход ХРИ ="},
        {Radiation::betaMinus, "-----------  ВЕТА-  ------------",
         "Число испущенных ВЕТА- =", "Квантовый выход ВЕТА- ="}};
    for (auto &one : all) {
        const RadionuclideMixture::Sum sum = task.source->nuclides.emitted(one.kind);
        if (sum.yield <= 0) continue;
        const bool gamma = one.kind == Radiation::gamma;
        log.line(one.title);
        log.line(one.number, float(sum.yield));
        if (gamma) log.line("Средняя энергия кванта МэВ =", float(sum.energy / sum.yield));
        log.line(one.yield, float(sum.yield / histories));
        log.line("Энергия на распад МэВ/распад =", float(sum.energy / histories));
        if (!gamma) log.line("Средняя энергия МэВ =", float(sum.energy / sum.yield));
    }
}

void Report::balance() {
    struct {
        S::Face face;
        const char *title;
    } const faces[] = {{S::side, " Энергия за боковую поверхность:"},
                       {S::back, " Энергия,вышедшая вперед:"},
                       {S::front, " Энергия,вышедшая назад:"}};
    double all = 0;
    for (auto &one : faces) {
        const double electrons = scores.escaped(one.face, S::electrons), photons = scores.escaped(one.face, S::photons),
                     protons = scores.escaped(one.face, S::protons);
        log.line(one.title);
        log.line(" электроны + позитроны [MeV/hist]=", float(electrons / histories));
        log.line("                фотоны [MeV/hist]=", float(photons / histories));
        if (one.face == S::side || protons > 0)
            log.line("               протоны [MeV/hist]=", float(protons / histories));
        all += electrons + photons + protons;
    }
    out = scores.norm() > 0 ? all / scores.norm() : 0;
    rule(log, '-');
    log.line(" Вся вышедшая энергия [MeV/hist]=", float(all / histories));
    rule(log, '-');
    log.line(" Энергия остановившихся фотонов [MeV/hist]=", float(scores.sum(S::ESTOPG) / histories));
    log.line(" Вылетевший заряд [elem.charge/hist]=", float(scores.sum(S::QOUT) / histories));
    rule(log, '=');
}

void Report::zones() {
    ZoneReport tables(log, task.grid, t.matter, scores);
    tables.mass("----------- М А С С Ы   З О Н  [ г ] -------------", "(/,1(1X,4(I4,') ',1X,E11.5,1X)))",
                "------ МАССА ВСЕХ ЗОН [ г ] =");
    log.line(decays ? "         ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 РАСПАД"
                    : "      ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 ЧАСТИЦУ ИСТОЧНИКА");
    rule(log, '=');
    const double energy = tables.energy("ПOГЛOЩ-Я ЭHEPГИЯ BO BCEX ЗOHAX [MэB]=");
    log.line("Энергия поглощенная + вышедшая(баланс) (MeV/hist)=", float(energy + out));
    rule(log, '-');
    tables.variance("   Дисперсия поглощенной энергии D(J) [МэВ^2]", "(/,1(4(I4,') ',1P,E12.4,1X)))");
    rule(log, '=');
    tables.dose("--------- ДОЗА В ЗОНЕ [Гр] ---------");
    tables.averaged(task.options.weights.NZPR, "*ПОГЛОЩЕННАЯ ЭНЕРГИЯ В СПЕЦ ЗОНАХ ОТ ФОТОНОВ [МэВ]",
                    "--- ДОЗА В СПЕЦ ЗОНАХ ОТ ФОТОНОВ [Гр] ---");
    rule(log, '=');
    log.write("('ВНИМАНИЕ! Все интегр-е и дифф-е хар-ки вычисляются по R от 0 до ',E9.3,' (см)')", task.radius());
    log.line("        Результаты усредняются по площади S_REZALT[см^2]=", float(task.S_REZALT()));
    rule(log, '=');
}

// ---- the detector
void Report::response() {
    const double WNS = scores.sum(S::WNS), perParticle = WNS > 0 ? 1 / WNS : 0;
    const double energy = scores.detected().value * scores.norm();
    log.line("%%%%%%%%%% Вычисляется R e s p o n c e  F u n c t i o n");
    log.line(" Число историй\\распадов =", scores.histories);
    log.line(" Число испущенных частиц =", float(WNS));
    log.line(" Число зарегистрированных вкладов в RF (dE>0) =", float(scores.NREG_RF()));
    log.line(" Эффективность регистрации =", float(scores.NREG_RF() * perParticle));
    log.line("Энергия(МэВ), погл. в дет. на 1 историю\\распад =", float(energy / histories));
    log.line("Энергия(МэВ), погл. в дет. на 1 частицу =", float(energy * perParticle));
    run.trouble.clear();
    try {
        writeResponse();
        log.line("           Файл  R e s p o n c e  F u n c t i o n  записан.");
    } catch (const LabStop &stop) { // the run goes on; its window tells it at the end
        run.trouble = stop.what();
        log.line("           Файл  R e s p o n c e  F u n c t i o n  НЕ записан:", run.trouble);
    }
    log.line(std::string(78, '%'));
}

/// FLUX_RESFUN, mode 2: the counts by channel, as they are and as the detector shows them.
void Report::writeResponse() {
    if (run.responseFile.empty()) return;
    const ResponseTask &detector = task.response;
    const std::vector<double> RESF_1 = scores.RESF_1(), RESF_2 = ZRN5_SIGD(detector, RESF_1);
    Log file;
    file.replace(run.responseFile);
    file.line("Значения R e s p o n c e  F u n c t i o n (Функции отклика)");
    file.line(std::string(77, '.'));
    file.line("RF_C- расчетный спектр поглощенной энергии, INT(RF_C)- интеграл от него");
    file.line("RF_D- функции отклика детектора, INT(RF_D)- интеграл от нее");
    file.line(std::string(77, '.'));
    file.line(" Nкан     E (кэВ)        RF_C        INT(RF_C)       RF_D        INT(RF_D)");
    file.line(std::string(77, '-'));
    double counts = 0, shown = 0;
    for (int k = 1; k <= detector.NKAN_RF; ++k) {
        const double one = RESF_1[std::size_t(k) - 1], smeared = RESF_2[std::size_t(k) - 1];
        file.write("(I4,2X,5(1PE13.4,1X))", k, detector.lower(k), one, counts += one, smeared, shown += smeared);
    }
    file.write("(I4,2X,5(1PE13.4,1X))", detector.NKAN_RF + 1, detector.EMAXKAN_RF());
    const std::string dashes(48, '-');
    const double WNS = scores.sum(S::WNS);
    file.line(dashes);
    file.line(" Число историй/распадов =", scores.histories);
    file.line(" Число испущенных частиц =", float(WNS));
    file.line(" Зарегистрировано вкладов =", float(counts));
    file.line(" Эффективность регистрации =", float(WNS > 0 ? counts / WNS : 0));
    file.line(dashes);
    file.close();
}

// ---- along the depth
void Report::integral() {
    log.write("(18X,'I N T E G R A L ',15X,'R E S U L T S')");
    rule(log, '=');
    for (const Kind &kind : kinds) {
        const bool electrons = kind.NP == Particle::electron, protons = kind.NP == Particle::proton;
        double seen = 0;
        for (int i = 0; i < NZRI; ++i) seen += scores.at(S::TNZ, kind.NP, i).value + fluence(kind.NP, i).value;
        if (!electrons && seen <= 0) continue;
        if (!electrons) rule(log, '=');
        log.write(planeKind(kind.NP).title);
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
                               "6X,'+-Ф(z)',/,4X,'[cm]',29X,'[MeV]',7X,'[MeV]',6X,'[MeV]',6X,'[MeV]',4X,'[1/cm^2]',"
                               "3X,'[1/cm^2]')";

/// How many particles cross each plane in one direction, and with which energy.
void Report::crossings(const Kind &kind, bool forward, bool withFluence) {
    legend(forward ? kind.forward : kind.back);
    log.write(forward ? headForward : withFluence ? headFluence : headBack);
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        const Estimate number = scores.at(forward ? S::TNZ : S::RNZ, kind.NP, i),
                       energy = scores.at(forward ? S::TEZ : S::REZ, kind.NP, i);
        rows.add(task.ZRI[std::size_t(i)], number, energy, perParticle(energy, number));
        if (withFluence) rows.add(fluence(kind.NP, i));
    }
    withFluence ? log.write("(1(1P,E12.6,1X,8(E10.4,1X)))", rows.cells)
                : log.write("(1(1P,E12.6,1X,6(E10.4,1X)))", rows.cells);
}

void Report::depth() {
    const float EEL = float(t.EEL);
    rule(log, '-');
    log.line("  dE/dz- распределение поглощенной энергии в поглотителе по Z");
    log.line("   Ф(z)- распределение флюенса электронов по Z");
    log.line("Stop el-распределение по Z остановившихся электронов с E[МэВ] <", EEL);
    log.line("ID(0-z)- интегральная доза в поглотителе от 0 до z");
    log.line(dashes67);
    log.line("  dE/dz- distribution of the absorbed energy in an absorber along Z");
    log.line("   Ф(z)- distribution fluence of electrons along Z");
    log.line("Stop el-distribution stopped electrons along Z  with E[MeV] <", EEL);
    log.line("ID(0-z)- Integral dose in an absorber from 0 to z");
    rule(log, '-');
    log.write(
        "(/,5X,'Z',10X,'dE/dz',7X,'+-',8X,'Ф(z)',5X,'+-Ф(z)',6X,'Stop el',6X,'+-',6X,'ID(0-z)',/,"
        "3X,'[cm]',7X,'[MeV/cm]',3X,'[MeV/cm]',3X,'[1/cm^2]',3X,'[1/cm^2]',4X,'[1/cm]',5X,'[1/cm]',4X,'[joule]')");
    constexpr double joule = 1.6e-13; // of 1 MeV
    RunningSum ID;
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        rows.add(task.ZRI[std::size_t(i)], perLength(S::deposited, i), fluence(Particle::electron, i),
                 perLength(S::stoppedElectrons, i), ID[i]);
        ID.add(scores.in(S::deposited, i).value * joule);
    }
    log.write("(1(1P,E12.6,1X,7(E10.4,1X)))", rows.cells);
    log.line(dashes67);
    log.line("The absorbed energy in all absorber [MeV] =", float(allIntervals(S::deposited)));
    log.line("Full number stopped electrons with E < " + formatted("(1P,E8.2)", t.EEL) + " MeV =",
             float(allIntervals(S::stoppedElectrons)));
}

/// The dose that all particles leave in the substances on the axis.
void Report::dose() {
    log.line(dashes67);
    if (decays) {
        lines(log, {"dD/dt(z)- распределение мощности поглощенной дозы по толщине",
                    "          поглотителя от всех частиц. (нормировка на 1 Бк)",
                    "           Средняя в слое с заданным R вычисления данных.",
                    "    ! Рассчитывается только для веществ, находящихся в 1-й по R зоне. !", dashes67,
                    "dD/dt(z)-distribution of the absorbed dose rate along Z from all",
                    "              particles. (normalizing to 1 Bq)",
                    "      It is calculated only for substances of 1-st zone on R.", dashes67});
        log.write("(5X,'Z',9X,'dD/dt(z)',5X,'+-dD/dt',/,3X,'[cm]',8X,'[mcGy/s]',5X,'[mcGy/s]')");
    } else {
        lines(log, {"Dp(z) - распределение поглощенной дозы по толщине поглотителя",
                    "       от всех частиц. (нормировка на 1 частицу источника)",
                    "       Средняя по площади с заданным R вычисления данных.",
                    "! Рассчитывается только для веществ, находящихся в 1-й по R зоне. !", dashes67,
                    "Dp(z)- distribution of the absorbed dose along Z from all particles.",
                    "               (normalizing to 1 particle of a source)",
                    "      It is calculated only for substances of 1-st zone on R.", dashes67});
        log.write("(5X,'Z',11X,'Dp(z)',6X,'+-Dp(z)',/,3X,'[cm]',9X,'[mcGy]',7X,'[mcGy]')");
    }
    constexpr double microgray = 1.6e-4; // of 1 MeV in one gram
    Rows rows;
    int layer = 1;
    for (int i = 0; i < NZRI; ++i) {
        const double Z = task.ZRI[std::size_t(i)];
        while (layer < task.grid.LZ && Z >= task.grid.ZG[std::size_t(layer) + 1]) ++layer;
        const double RO = t.matter[task.grid.HOMEP[std::size_t(layer)]].RO;
        rows.add(Z, RO > 0 ? perLength(S::deposited, i) * (microgray / (task.S_REZALT() * RO)) : Estimate{});
    }
    log.write("(1P,1(1X,3(E10.4,3X)))", rows.cells);
}

void Report::charge() {
    constexpr double elementary = 1.6e-19, nanoampere = 1.6e-10; // coulombs; of one charge a second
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
    log.write("(6X,'Z',12X,'Jz',9X,'+-(Jz)',8X,'q(z)',8X,'+-q(z)',/,4X,'[cm]',10X,'[nA]',9X,'[nA]',6X,'[el ch/cm]',3X,"
              "'[el ch/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], scores.JZ(i) * nanoampere, perLength(S::charge, i));
    log.write("(1(1P,E12.6,2X,4(E11.4,2X)))", rows.cells);
    rule(log, '-');
    const double absorbed = allIntervals(S::charge), left = scores.total(S::QOUT);
    log.line("Весь поглощенный в поглотителе заряд [ед.элем.зар.] =", float(absorbed));
    log.line("Весь поглощенный в поглотителе заряд [Кл] =", float(absorbed * elementary));
    log.line("Вылетевший из поглотителя заряд [ед. элем. заряда] =", float(left));
    log.line("Вылетевший из поглотителя заряд [Кл] =", float(left * elementary));
    log.line("           ВЕРНО ТОЛЬКО ПРИ АНАЛОГОВОМ МОДЕЛИРОВАНИИ");
    rule(log, '-');
}

void Report::protonDepth() {
    const float EPL = float(t.EPL);
    rule(log, '-');
    log.line("   Ф(z)- распределение флюенса протонов по Z");
    log.line("Stop pr- распределение по Z остановившихся протонов E(МэВ) <", EPL);
    log.line(dashes67);
    log.line("   Ф(z)- distribution fluence of protons on Z");
    log.line("Stop pr- distribution stopped protons on Z  E(MeV) <", EPL);
    rule(log, '-');
    log.write("(/,5X,'Z',10X,'Ф(z)',5X,'+-Ф(z)',6X,'Stop pr',6X,'+-',/,3X,'[cm]',7X,'[1/cm^2]',3X,'[1/cm^2]',4X,"
              "'[1/cm]',5X,'[1/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], fluence(Particle::proton, i), perLength(S::stoppedProtons, i));
    log.write("(1(1P,E11.5,3X,4(E10.4,3X)))", rows.cells);
    log.line("Полное число остановившихся протонов =", float(allIntervals(S::stoppedProtons)));
}

// ---- in the layers
void Report::differential() {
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
RunningSum Report::distribution(const Bins &bins, const Format &title, const Texts &legends, const Format &heading,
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

void Report::slot(const Kind &kind, int p) {
    const int NP = kind.NP;
    const bool electrons = NP == Particle::electron, protons = NP == Particle::proton;
    if (NP == Particle::positron || NP == Particle::photon || protons) rule(log, '+');
    log.write(planeKind(NP).title);
    if (NP != Particle::positron) rule(log, electrons ? '+' : '-');
    const Bins &FE = task.FE, &FT = task.FT, &FR = task.FR;
    double seen = 0;
    for (int j = 0; j < FE.count(); ++j) seen += scores.bin(S::PHI_E, NP, p, j).value;
    if (seen < 1e-30) {
        log.write(kind.none);
        rule(log, '-');
        return;
    }
    const double T = task.thickness(p), volume = T * task.S_REZALT();
    const RunningSum spectrum = distribution(
        FE, "(22X,'S P E K T R U M  OF  F L U E N C E')", kind.spectrum,
        "(5X,'E',10X,'Ф(E,z)',6X,'+-Ф(E,z)',6X,'INT_Ф    INT_Ф/INTmax',/,3X,'[MeV]',5X,'[1/cm^2*MeV] [1/cm^2*MeV]',3X,"
        "'[1/cm^2]',7X,'[%]')",
        [&](int j) { return scores.bin(S::PHI_E, NP, p, j) / (FE.width(j) * volume); },
        [&](int j) { return j > 0 ? FE.width(j) : 0; }); // it begins at the second bound
    const RunningSum angles = distribution(
        FT, "(10X,'A N G U L A R   D I S T R I B U T I O N  OF  F L U E N C E')", kind.angles,
        "(5X,'u',10X,'Ф(u,z)',6X,'+-Ф(u,z)',7X,'INT_Ф    INT_Ф/INTmax',/,3X,'[deg]',5X,'[1/cm^2*str]',1X,"
        "'[1/cm^2*str]',3X,'[1/cm^2]',7X,'[%]')",
        [&](int j) { return scores.bin(S::PHI_T, NP, p, j) / (FT.solidAngle(j) * volume); },
        [&](int j) { return FT.solidAngle(j); });
    const RunningSum radii = distribution(
        FR, "(10X,'R A D I A L   D I S T R I B U T I O N  OF  F L U E N C E')", kind.radii,
        "(5X,'r',10X,'Ф(r,z)',6X,'+-Ф(r,z)',6X,'INT_Ф',5X,'INT_Ф/INTmax',/,3X,'[cm]',8X,'[1/cm^2]',5X,'[1/cm^2]',5X,"
        "'  [cm]  ',7X,'[%]')",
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
         "                  INT_E=dz*int[2pi*E(r)rdr] from 0 up to r"},
        "(5X,'r',10X,'E(r,z)',6X,'+-E(r,z)',6X,'INT_E',5X,'INT_E/INTmax',/,3X,'[cm]',7X,'[MeV/cm^3]',3X,'[MeV/cm^3]',"
        "5X,'[MeV]',9X,'[%]')",
        [&](int j) { return scores.EABS_R(p, j) / (FR.ringArea(j) * T); }, [&](int j) { return FR.ringArea(j) * T; });
}

} // namespace

void ZRN5_NDP(FluxHistories &run, const Transport &t, Log &log) { Report(run, t, log).write(); }
