#include "labs/barrier/report.h"
#include "scoring/air.h"
#include "scoring/plane_tables.h"
#include "scoring/zone_report.h"

using S = BarrierScores;

namespace {

const std::string dashes67(67, '-'), dashes21(21, '-'), dashes16(16, '-');

/// A text that stands so many blanks from the edge.
struct Placed {
    std::size_t blanks;
    const char *text;
};

/// What the report writes of a kind of particles. Texts with "rate" belong to radionuclides.
struct Kind : PlaneKind {
    const char *energyAlbedo, *time;
    std::vector<const char *> air, dose, rate;
    Placed none, byRadius, energyByRadius;
};

const Kind kinds[] = {
    {planeKind(Particle::electron),
     " Ae(z)- dependence of the energy albedo on Z",
     nullptr,
     {"Ef(z)-поглощ-я энергия в 1см воздуха от прошедших барьер электронов+позитронов", "(Z = 0 -от падающих).",
      "Eb(z)- от отраженных электронов+позитронов."},
     {" Поглощенная доза в 1см воздуха за барьером от электронов+позитронов.",
      "                 на 1 частицу источника.", "    Средняя по площади с заданным R вычисления данных.",
      " D(z) f (мкГр)- от эл+поз, выходящих из барьера вперед", " D(z) b (мкГр)- от эл+поз, выходящих из барьера назад",
      nullptr, " Dp(z) (мкГр) - распределение дозы по толщине барьера от всех частиц",
      "                    на 1 частицу источника.", "         Средняя в слое с заданным R вычисления данных.",
      " ! Рассчитывается только для веществ, находящихся в 1-й по R зоне. !"},
     {"Мощность поглощенной дозы в 1см воздуха за барьером от электронов+позитронов", "                       на 1 Бк.",
      "    Средняя по площади с заданным R вычисления данных.",
      " dD/dt f (мкГр/c)- от эл+поз, выходящих из барьера вперед",
      " dD/dt b (мкГр/c)- от эл+поз, выходящих из барьера назад", nullptr,
      "dD/dt(z) (мкГр/c)-распределение мощн. дозы по толщине барьера от всех частиц", "                       на 1 Бк.",
      "           Средняя в слое с заданным R вычисления данных.",
      "    ! Рассчитывается только для веществ, находящихся в 1-й по R зоне. !"},
     {28, "NO  E L E K T R O N S"},
     {26, "(e  l  e  c  t  r  o  n  s)"},
     {17, "(e  n   e  r  g  y    e  l  e  c  t  r  o  n  s)"}},
    {planeKind(Particle::positron),
     " Ae(z)- dependence of the energy albedo on z",
     "   <t>- среднее время выхода позитронов из барьера толщиной Z",
     {"Ef(z)-поглощ-я энергия в 1см воздуха от прошедших барьер позитронов", "(Z = 0 -от падающих).",
      "Eb(z)- от отраженных позитронов."},
     {" Поглощенная доза в 1см воздуха за барьером от позитронов.", "                 На 1 частицу источника.",
      "    Средняя по площади с заданным R вычисления данных.",
      " D(z) f (мкГр)- от позитронов, выходящих из барьера вперед",
      " D(z) b (мкГр)- от позитронов, выходящих из барьера назад"},
     {"Мощность поглощенной дозы в 1см воздуха за барьером от позитронов", "                       на 1 Бк.",
      "    Средняя по площади с заданным R вычисления данных.",
      " dD/dt f (мкГр/c)- от позитронов, выходящих из барьера вперед",
      " dD/dt b (мкГр/c)- от позитронов, выходящих из барьера назад"},
     {28, "NO   P O S I T R O N S"},
     {25, "(p  o  s  i  t  r  o  n  s)"},
     {15, "(e  n   e  r  g  y    p  o  s  i  t  r  o  n  s)"}},
    {planeKind(Particle::photon),
     " Ae(z)- dependence of the energy albedo on Z",
     "   <t>- среднее время выхода фотонов из барьера толщиной Z",
     {"Ef(z)-поглощ-я энергия в 1см воздуха от прошедших барьер фотонов", "(Z = 0 -от падающих).",
      "Eb(z)- от отраженных фотонов", "Adose- дозовое альбедо(только для фотонов, падающих на барьер из источника)"},
     {" Поглощенная доза в 1см воздуха за барьером от фотонов.", "                 На 1 частицу источника.",
      "    Средняя по площади с заданным R вычисления данных.",
      " D(z) f (мкГр)- от фотонов выходящих из барьера вперед", " D(z) b (мкГр)- от фотонов выходящих из барьера назад",
      " K(z) коэфф-т ослабления погл-й дозы в воздухе для прошедших фотонов"},
     {" Мощность поглощенной дозы в 1см воздуха за барьером от фотонов", "                       на 1 Бк.",
      "    Средняя по площади с заданным R вычисления данных.",
      " dD/dt f (мкГр/c)- от фотонов выходящих из барьера вперед",
      " dD/dt b (мкГр/c)- от фотонов выходящих из барьера назад",
      " K(z) коэфф-т ослабления погл-й дозы в воздухе для прошедших фотонов"},
     {29, "NO   P H O T O N S"},
     {29, "(p  h  o  t  o  n  s)"},
     {20, "(e  n   e  r  g  y    p  h  o  t  o  n  s)"}},
    {planeKind(Particle::proton),
     " Ae(z)- dependence of the energy albedo on Z",
     "   <t>- среднее время выхода протонов из барьера толщиной Z",
     {"Ef(z)-поглощ-я энергия в 1см воздуха от прошедших барьер протонов", "(Z = 0 -от падающих).",
      "Eb(z)- от отраженных протонов."},
     {" Поглощенная доза в 1см воздуха за барьером от протонов.", "                 На 1 частицу источника.",
      "    Средняя по площади с заданным R вычисления данных.",
      " D(z) f (мкГр)- от протонов, выходящих из барьера вперед",
      " D(z) b (мкГр)- от протонов, выходящих из барьера назад"},
     {"Мощность поглощенной дозы в 1см воздуха за барьером от протонов", "                       на 1 Бк.",
      "    Средняя по площади с заданным R вычисления данных.",
      " dD/dt f (мкГр/c)- от протонов, выходящих из барьера вперед",
      " dD/dt b (мкГр/c)- от протонов, выходящих из барьера назад"},
     {29, "NO   P R O T O N S"},
     {26, "(p  r  o  t  o  n  s)"},
     {17, "(e  n   e  r  g  y    p  r  o  t  o  n  s)"}},
};

class Report {
public:
    Report(const BarrierHistories &run, const Transport &t, Log &log)
        : run(run)
        , task(run.task)
        , scores(run.scores)
        , t(t)
        , log(log) {}

    void write() {
        header();
        balance();
        zones();
        integral();
        if (task.slots() > 0) differential();
        rule(log, '-');
    }

private:
    const BarrierHistories &run;
    const BarrierTask &task;
    const BarrierScores &scores;
    const Transport &t;
    Log &log;

    const int NZRI = int(task.ZRI.size());
    const bool decays = task.source->nameist == "ist_rad";
    const double R = task.RSCORE(), area = std::numbers::pi * R * R;
    const double airDose = 0.124 / area; // microgray for 1 MeV in 1 cm of air over the scored area
    double energyOut = 0;

    double ESR() const { return scores.sum(S::WNS) > 0 ? scores.sum(S::ESRC_SUM) / scores.sum(S::WNS) : 0; }
    double thickness(int i) const { return i + 1 < NZRI ? task.ZRI[std::size_t(i) + 1] - task.ZRI[std::size_t(i)] : 1; }
    Estimate perLength(S::InInterval what, int i) const { return scores.in(what, i) / thickness(i); }
    double allIntervals(S::InInterval what) const {
        double sum = 0;
        for (int i = 0; i + 1 < NZRI; ++i) sum += scores.in(what, i).value;
        return sum;
    }
    void dashed(const std::vector<const char *> &texts) {
        for (const char *text : texts) log.line(text ? text : dashes67);
    }
    void write(const Placed &placed) { log.write("(A)", std::string(placed.blanks, ' ') + placed.text); }

    void header();
    void balance();
    void zones();
    void integral();
    void numbers(const Kind &kind);
    void albedo(const Kind &kind);
    void depth();
    void airEnergy(const Kind &kind);
    void dose(const Kind &kind);
    void charge();
    void fluence();
    void differential();
    void slot(const Kind &kind, int p);
    struct Running {
        RunningSum number, energy;
    };
    Running running(const Bins &bins, S::Family number, S::Family energy, int NP, int p) const;
    Running spectrum(int NP, int p);
    void window(int NP, int p);
    void gammaConstant(int p, const Running &sums);
    Running angles(int NP, int p);
    Running radii(const Kind &kind, int p);
    void byRadius(S::Family family, int NP, int p, const RunningSum &sum);
    void dosesByRadius(int p);
    void times(int NP, int p);
};

void Report::header() {
    reportSource(log, scores.histories, scores.sum(S::WNS), ESR(), decays);
    rule(log, '-');
    log.line(" ЧИСЛО СБОЕВ KSBOJ=", t.KSBOJ);
    log.line(" Потерянная энергия при сбоях PESB(MeV/hist):", scores.norm() > 0 ? t.PESB / scores.norm() : 0);
    rule(log, '=');
}

void Report::balance() {
    struct {
        const char *title;
        S::Face face;
    } const faces[] = {{" Энергия за боковую поверхность:", S::side},
                       {" Энергия,вышедшая вперед:", S::back},
                       {" Энергия,вышедшая назад:", S::front}};
    auto escaped = [&](S::Face face, S::Carrier carrier) {
        return scores.norm() > 0 ? scores.escaped(face, carrier) / scores.norm() : 0;
    };
    for (auto &face : faces) {
        double charged = escaped(face.face, S::electrons), photons = escaped(face.face, S::photons),
               protons = escaped(face.face, S::protons);
        log.line(face.title);
        log.line(" электроны + позитроны (MeV/hist)=", charged);
        log.line("                фотоны (MeV/hist)=", photons);
        log.line("               протоны (MeV/hist)=", protons);
        log.line(" ВСЯ(MeV/hist)=", charged + photons + protons);
        if (&face != &faces[2]) log.line(std::string(34, '-'));
        energyOut += charged + photons + protons;
    }
    rule(log, '-');
    log.line(" ВСЯ ПОТЕРЯННАЯ ЭНЕРГИЯ(MeV/hist)=", float(energyOut));
    rule(log, '-');
    const double histories = std::max(1., double(scores.histories));
    log.line(" Энергия остановившихся фотонов (MeV/hist)=", scores.sum(S::ESTOPG) / histories);
    rule(log, '-');
    log.line(" Вылетевший заряд (elem.charge/hist)=", scores.sum(S::QOUT) / histories);
    rule(log, '=');
}

void Report::zones() {
    ZoneReport tables(log, task.grid, t.matter, scores);
    tables.mass("----------- М А С С Ы   З О Н  ( г ) -------------", "(/,1(1X,4(I4,') ',1X,E11.5,1X)))",
                "------ МАССА ВСЕХ ЗОН ( г ) =");
    log.line(decays ? "         ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 РАСПАД"
                    : "        ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 ЧАСТИЦУ ИСТОЧНИКА");
    rule(log, '=');
    const double energy = tables.energy("ПOГЛOЩ-Я ЭHEPГИЯ BO BCEX ЗOHAX (MeV)=");
    tables.variance("   Дисперсия поглощенной энергии D(J) (MeV^2)", "(/,1(4(I4,') ',1P,E12.4,1X)))");
    rule(log, '-');
    log.line(" ВСЯ ЭНЕРГИЯ (баланс) [MeV] =", float(energyOut + energy));
    rule(log, '-');
    tables.dose("--------- ДОЗА В ЗОНЕ (Гр) ---------");
    tables.averaged(task.options.weights.NZPR, "*ПОГЛОЩЕННАЯ ЭНЕРГИЯ В СПЕЦ ЗОНАХ ОТ ФОТОНОВ (МэВ)",
                    "--- ДОЗА В СПЕЦ ЗОНАХ ОТ ФОТОНОВ(Гр) ---");
    rule(log, '=');
    log.write("('ВНИМАНИЕ! Все интегр-е и дифф-е хар-ки вычисляются по R от 0 до ',E9.3,' (см)')", float(R));
    rule(log, '=');
    log.write("(18X,'I N T E G R A L ',15X,'R E S U L T S')");
    rule(log, '=');
}

void Report::integral() {
    for (const Kind &kind : kinds) {
        double seen = 0;
        for (int i = 0; i < NZRI; ++i)
            seen += scores.at(S::number, kind.NP, i).value + scores.at(S::numberBack, kind.NP, i).value;
        const bool electrons = kind.NP == Particle::electron;
        if (!electrons && seen <= 0) continue;
        if (!electrons) rule(log, '=');
        log.write(kind.title);
        numbers(kind);
        albedo(kind);
        if (electrons) depth();
        airEnergy(kind);
        dose(kind);
        if (electrons) charge();
    }
    fluence();
}

/// How many particles come out behind each plane, and with which energy.
void Report::numbers(const Kind &kind) {
    transmissionTable(
        log, kind, " " + dashes67, task.ZRI, [&](int i) { return scores.at(S::number, kind.NP, i); },
        [&](int i) { return scores.at(S::energy, kind.NP, i); }, [&](int i) { return perLength(S::stoppedProtons, i); },
        {"Stop pr- распределение остановившихся протонов по Z", "Stop pr- distribution of the stopped protons on Z."});
    if (kind.NP != Particle::proton) return;
    log.line(dashes67);
    log.write("(' Число остановившихся протонов с энергиями < ',E10.4,' (MeV) = ',E10.4)", t.EPL,
              allIntervals(S::stoppedProtons));
}

/// What a barrier that ends at each plane sends back.
void Report::albedo(const Kind &kind) {
    const bool electrons = kind.NP == Particle::electron;
    log.line(dashes67);
    albedoTexts(log, kind);
    if (kind.time) lines(log, {kind.time, dashes16});
    lines(log, {kind.albedoWords, " An(z)- dependence of the numerical albedo on Z",
                "  Eref- dependence of the reflected energy on Z", kind.energyAlbedo});
    if (kind.NP == Particle::proton) log.line(dashes16);
    if (!electrons) log.line("   <t>- average time of an output from a barrier thickness Z");
    log.line(dashes67);
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        Estimate energy = scores.at(S::energyBack, kind.NP, i);
        rows.add(task.ZRI[std::size_t(i)], scores.at(S::numberBack, kind.NP, i), energy,
                 ESR() > 0 ? energy / ESR() : energy);
        if (electrons)
            rows.add(task.ZRIM[std::size_t(i)]);
        else
            rows.add(perParticle(scores.at(S::time, kind.NP, i), scores.at(S::number, kind.NP, i)));
    }
    if (electrons) {
        log.write("(/,5X,'Z',8X,'An(z)',7X,'+-An',7X,'Eref',6X,'+-Eref',5X,'Ae(z)',6X,'+-Ae',7X,'Z',/"
                  ",3X,'[cm]',29X,'[MeV]',7X,'[MeV]',24X,'[g/cm^2]')");
        log.write("(1(1P,E10.4,1X,7(E10.4,1X)))", rows.cells);
    } else {
        log.write("(/,5X,'Z',10X,'An',7X,'+-An',6X,'Eref',5X,'+-Eref',6X,'Ae',7X,'+-Ae',6X,'<t>',6X,'+-<t>',/"
                  ",3X,'[cm]',27X,'[MeV]',6X,'[MeV]',24X,'[ns]',7X,'[ns]')");
        log.write("(1(1P,E10.4,2X,8(E9.3,1X)))", rows.cells);
    }
}

void Report::depth() {
    lines(log, {dashes67, "  dE/dz- распределение поглощенной энергии в барьере по Z",
                "    <t>- среднее время выхода электронов из барьера толщиной Z",
                "Stop el- распределение остановившихся электронов по Z", dashes67});
    log.write(
        "(/,5X,'Z',8X,'dE/dz',8X,'+-',8X,'<t>',6X,'+-<t>',6X,'Stop "
        "el',6X,'+-',7X,'Z/Ro',/,3X,'[cm]',5X,'[MeV/cm]',4X,'[MeV/cm]',4X,'[ns]',7X,'[ns]',6X,'[1/cm]',5X,'[1/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], perLength(S::deposited, i),
                 perParticle(scores.at(S::time, Particle::electron, i), scores.at(S::number, Particle::electron, i)),
                 perLength(S::stoppedElectrons, i), task.ZRI_RO[std::size_t(i)]);
    log.write("(1(1P,E10.4,1X,7(E10.4,1X)))", rows.cells);
    log.line(dashes67);
    log.line("Поглощенная энергия во всех слоях [MeV] =", allIntervals(S::deposited));
    log.write("(' Число остановившихся электронов с энергиями < ',E10.4,' (MeV) = ',E10.4)", t.EEL,
              allIntervals(S::stoppedElectrons));
}

void Report::airEnergy(const Kind &kind) {
    const bool photons = kind.NP == Particle::photon;
    log.line(dashes67);
    lines(log, kind.air);
    lines(log, {"             !!! Для заданного R вычисления данных !!!", dashes67});
    const double incident = scores.at(S::air, kind.NP, 0).value;
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        Estimate back = scores.at(S::airBack, kind.NP, i);
        rows.add(task.ZRI[std::size_t(i)], scores.at(S::air, kind.NP, i), back);
        if (photons) rows.add(task.source->NP0 == Particle::photon && incident > 0 ? back / incident : Estimate{});
    }
    if (photons) {
        log.write("(6X,'Z',9X,'Ef(z)',5X,' +- Ef',6X,'Eb(z)',5X,' +- "
                  "Eb',6X,'Adose',5X,'+-Adose',/,4X,'[cm]',8X,'[MeV]',6X,'[MeV]',6X,'[MeV]',6X,'[MeV]')");
        log.write("(1(1P,E12.6,1X,6(E10.4,1X)))", rows.cells);
    } else {
        log.write("(6X,'Z',10X,'Ef(z)',7X,' +- Ef',8X,'Eb(z)',7X,' +- "
                  "Eb',/,4X,'[cm]',9X,'[MeV]',8X,'[MeV]',8X,'[MeV]',8X,'[MeV]')");
        log.write("(1(1P,E12.6,2X,4(E11.4,2X)))", rows.cells);
    }
}

void Report::dose(const Kind &kind) {
    const bool photons = kind.NP == Particle::photon, electrons = kind.NP == Particle::electron;
    log.line(dashes67);
    dashed(decays ? kind.rate : kind.dose);
    log.line(dashes67);
    double most = 0;
    for (int i = 0; i < NZRI; ++i) most = std::max(most, scores.at(S::air, kind.NP, i).value);
    Rows rows;
    int layer = 1;
    for (int i = 0; i < NZRI; ++i) {
        const double Z = task.ZRI[std::size_t(i)];
        Estimate ahead = scores.at(S::air, kind.NP, i);
        rows.add(Z, ahead * airDose, scores.at(S::airBack, kind.NP, i) * airDose);
        while (layer < task.grid.LZ && Z >= task.grid.ZG[std::size_t(layer) + 1]) ++layer;
        const double RO = t.matter[task.grid.HOMEP[std::size_t(layer)]].RO;
        if (electrons) rows.add(perLength(S::deposited, i).value * 1.6e-4 / (area * RO));
        if (photons) rows.add(most > 0 ? ahead.value / most : 0);
    }
    if (electrons) {
        decays ? log.write("(5X,'Z',7X,'dD/dt f',6X,'+-',7X,'dD/dt "
                           "b',6X,'+-',7X,'dD/dt(z)',/,3X,'[cm]',5X,'[mcGy/s]',4X,'[mcGy/s]',3X,'[mcGy/s]',3X,'[mcGy/"
                           "s]',3X,'[mcGy/s]')")
               : log.write(
                     "(5X,'Z',7X,' D(z) f',6X,'+-',7X,' D(z) "
                     "b',6X,'+-',9X,'Dp(z)',/,3X,'[cm]',6X,'[mcGy]',5X,'[mcGy]',5X,'[mcGy]',5X,'[mcGy]',6X,'[mcGy]')");
        log.write("(1(1P,E10.4,1X,4(E10.4,1X),1X,E10.4))", rows.cells);
    } else if (photons) {
        decays ? log.write("(5X,'Z',7X,'dD/dt f',6X,'+-',7X,'dD/dt "
                           "b',6X,'+-',8X,'K(z)',/,3X,'[cm]',5X,'[mcGy/s]',4X,'[mcGy/s]',3X,'[mcGy/s]',3X,'[mcGy/s]')")
               : log.write("(5X,'Z',8X,'D(z) f',8X,'+-',8X,'D(z) "
                           "b',8X,'+-',8X,'K(z)',/,3X,'[cm]',7X,'[mcGy]',6X,'[mcGy]',6X,'[mcGy]',6X,'[mcGy]')");
        decays ? log.write("(1(1P,E10.4,1X,5(E10.4,1X)))", rows.cells)
               : log.write("(1(1P,E10.4,2X,5(E10.4,2X)))", rows.cells);
    } else {
        decays ? log.write("(5X,'Z',7X,'dD/dt f',6X,'+-',7X,'dD/dt "
                           "b',6X,'+-',/,3X,'[cm]',5X,'[mcGy/s]',4X,'[mcGy/s]',3X,'[mcGy/s]',3X,'[mcGy/s]')")
               : log.write("(5X,'Z',7X,' D(z) f',6X,'+-',7X,' D(z) "
                           "b',6X,'+-',/,3X,'[cm]',6X,'[mcGy]',5X,'[mcGy]',5X,'[mcGy]',5X,'[mcGy]')");
        log.write("(1(1P,E10.4,1X,4(E10.4,1X)))", rows.cells);
    }
}

void Report::charge() {
    constexpr double elementary = 1.6e-19, nanoampere = 1.6e-10; // coulombs; of one charge a second
    lines(log, {dashes67, "  (+Jz)- проекция прямого тока в барьерной геометрии (заряд/с)",
                "   q(z)- плотность заряда (ед. эл. зар./см)", "            ВЕРНО ТОЛЬКО ПРИ АНАЛОГОВОМ МОДЕЛИРОВАНИИ",
                dashes67});
    log.write("(6X,'Z',11X,'+Jz',8X,'+-(+Jz)',8X,'q(z)',8X,'+-q(z)',/,4X,'[cm]',10X,'[nA]',9X,'[nA]',6X,'[el "
              "ch/cm]',3X,'[el ch/cm]')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i)
        rows.add(task.ZRI[std::size_t(i)], scores.current(i) * nanoampere, perLength(S::charge, i));
    log.write("(1(1P,E12.6,2X,4(E11.4,2X)))", rows.cells);
    log.line(dashes67);
    const double absorbed = allIntervals(S::charge), out = scores.total(S::QOUT);
    log.line("Суммарный поглощенный заряд [ед. элем. заряда] =", absorbed);
    log.line("Суммарный поглощенный заряд [Кл] =", absorbed * elementary);
    log.line(" Вылетевший заряд [ед. элем. заряда] =", out);
    log.line(" Вылетевший заряд [Кл] =", out * elementary);
    log.line(" ВЕРНО ТОЛЬКО ПРИ АНАЛОГОВОМ МОДЕЛИРОВАНИИ");
    log.line(dashes67);
}

void Report::fluence() {
    rule(log, '=');
    log.line("                  FLUENCE/FLUX DENSITY  ALL PARTICLES");
    rule(log, '-');
    lines(log, {"                              ВНИМАНИЕ!",
                "Если источник радионуклид, то f - ПЛОТНОСТЬ ПОТОКА  [част/(см^2*с)] на 1 Бк.",
                "Иначе f - это ФЛЮЕНС  [част/см^2]  на 1 частицу источника."});
    log.line("                Нормировка на площадь с R(см) =", R);
    log.line("                            S (см^2) =", float(area));
    rule(log, '-');
    log.write("('               e l e c t r o n s     p o s i t r o n s      p h o t o n s          p r o t o n s')");
    log.write(
        "(/,3X,'Z (cm)',8X,'f(z)',6X,'+-f(z)',6X,'f(z)',6X,'+-f(z)',6X,'f(z)',6X,'+-f(z)',6X,'f(z)',6X,'+-f(z)')");
    Rows rows;
    for (int i = 0; i < NZRI; ++i) {
        rows.add(task.ZRI[std::size_t(i)]);
        for (int NP : {Particle::electron, Particle::positron, Particle::photon, Particle::proton})
            rows.add(scores.at(S::fluence, NP, i) / area);
    }
    log.write("(1(1P,E12.6,1X,8(E10.4,1X)))", rows.cells);
    rule(log, '=');
}

void Report::differential() {
    log.write("(15X,'D I F F E R E N T I A L ',13X,'R E S U L T S')");
    rule(log, '-');
    for (int p = 0; p < task.slots(); ++p)
        for (const Kind &kind : kinds)
            if (task.scores(kind.NP)) slot(kind, p);
}

void Report::slot(const Kind &kind, int p) {
    rule(log, '+');
    log.write(kind.title);
    if (p < task.albedoSlot())
        log.write("(19X,'ЗА БАРЬЕРОМ TOЛЩИHОЙ Z= ',E11.5,' cm')", task.ZRD[std::size_t(p)]);
    else if (task.NALB > 0)
        log.write("(10X,'АЛЬБЕДО  от части барьера толщиной dZ= ',E11.5,' cm')", task.ZRD[std::size_t(task.NALB) - 1]);
    else
        log.write("(26X,A)", "АЛЬБЕДО   от всего барьера");
    rule(log, '-');
    double seen = 0;
    for (int j = 0; j < task.FE.count(); ++j) seen += scores.bin(S::SPN, kind.NP, p, j).value;
    if (seen < 1e-30) {
        write(kind.none);
        rule(log, '-');
        return;
    }
    const bool photons = kind.NP == Particle::photon;
    const Running byEnergy = spectrum(kind.NP, p);
    if (kind.NP <= Particle::electron && task.NPSP_T > 0) window(kind.NP, p);
    if (photons) gammaConstant(p, byEnergy);
    const Running byAngle = angles(kind.NP, p), byRadius = radii(kind, p);
    log.line(dashes21);
    log.write("(3X,A)", "Number particles from distributios:");
    log.write("(3X,A)", "Spectrum     Angular      Radial");
    log.write("(1X,3(E10.5,3X))", byEnergy.number.whole(), byAngle.number.whole(), byRadius.number.whole());
    log.write("(3X,A)", "Energy particles from distributios [MeV]:");
    log.write("(3X,A)", "Spectrum     Angular      Radial");
    log.write("(1X,3(E10.5,3X))", byEnergy.energy.whole(), byAngle.energy.whole(), byRadius.energy.whole());
    photons ? dosesByRadius(p) : rule(log, '-');
    times(kind.NP, p);
}

Report::Running Report::running(const Bins &bins, S::Family number, S::Family energy, int NP, int p) const {
    Running sums;
    for (int j = 0; j < bins.count(); ++j) {
        sums.number.add(scores.bin(number, NP, p, j).value);
        sums.energy.add(scores.bin(energy, NP, p, j).value);
    }
    return sums;
}

// Each table ends with a row for the last bound, where the sums are whole and no interval begins.

Report::Running Report::spectrum(int NP, int p) {
    const Bins &FE = task.FE;
    Running sums = running(FE, S::SPN, S::SPE, NP, p);
    Rows rows;
    for (int j = 0; j <= FE.count(); ++j) {
        Estimate N, J;
        if (j < FE.count())
            N = scores.bin(S::SPN, NP, p, j) / FE.width(j), J = scores.bin(S::SPE, NP, p, j) / FE.width(j);
        rows.add(FE.from(j), N, sums.number[j], sums.number.percent(j), sums.energy[j], sums.energy.percent(j), J);
    }
    log.write("(27X,'S  P  E  K  T  R  U  M')");
    log.write("(5X,'E',10X,'N(E)',7X,'+- N',7X,'IN(E)    IN/INmax',5X,'IE(E)',4X,'IE/IEmax',5X,'J(E)',7X,'+- "
              "J',/,3X,'[MeV]',6X,'[1/MeV]    [1/MeV]',17X,'[%]',8X,'[MeV]',7X,'[%]',4X,'[MeV/MeV]   [MeV/MeV]')");
    log.write("(1(1P,E12.6,1X,8(E10.4,1X)))", rows.cells);
    rule(log, '-');
    return sums;
}

void Report::window(int NP, int p) {
    const Bins &FE = task.FE;
    log.line(" Спектр в телесном угле от tet1 до tet2. dU(sr)=",
             float(2 * std::numbers::pi * (Bins::cosine(task.T1_SP) - Bins::cosine(task.T2_SP))));
    log.line(" tet1(deg) =", task.T1_SP, " tet2(deg) =", task.T2_SP);
    lines(log, {"     E      N(E,t1-t2)    +- N", "   [MeV]     [1/MeV]     [1/MeV]"});
    Rows rows;
    for (int j = 0; j <= FE.count(); ++j)
        rows.add(FE.from(j), j < FE.count() ? scores.bin(S::SPD, NP, p, j) / FE.width(j) : Estimate{});
    log.write("(1(1P,E11.4,2X,2(E10.4,2X)))", rows.cells);
    rule(log, '-');
}

/// The dose rate in air at 1 m from a point source of 1 Bq, as its photons are.
void Report::gammaConstant(int p, const Running &sums) {
    constexpr double attogray = 1275; // MeV/g over a sphere of 1 m
    double Gd = 0;
    for (int j = 0; j < task.FE.count(); ++j) {
        double E = std::clamp(task.FE.middle(j), 0.01, 1500.);
        Gd += attogray * scores.bin(S::SPN, Particle::photon, p, j).value * E * MUEN_AIR(E);
    }
    lines(log, {"            Для нормировки на 1 распад", "Гамма-постоянная по мощности поглощ-й дозы в воздухе",
                "           Источник точечный изотропный"});
    log.line("Гd (аГр*м^2/с*Бк)=", float(Gd));
    log.line("<E> (МэВ) =", sums.energy.whole() / sums.number.whole());
    rule(log, '-');
}

Report::Running Report::angles(int NP, int p) {
    const Bins &FT = task.FT;
    Running sums = running(FT, S::ANN, S::ANE, NP, p);
    Rows rows;
    for (int j = 0; j <= FT.count(); ++j) {
        Estimate N, E;
        if (j < FT.count())
            N = scores.bin(S::ANN, NP, p, j) / FT.solidAngle(j), E = scores.bin(S::ANE, NP, p, j) / FT.solidAngle(j);
        rows.add(FT.from(j), N, E, sums.number[j], sums.number.percent(j), sums.energy[j], sums.energy.percent(j));
    }
    log.write("(21X,'A N G U L A R   D I S T R I B U T I O N')");
    log.write("(5X,'U',9X,'N(U)',5X,'+-N(U)',4X,'E(U)',6X,'+-E(U)',4X,'IN(U)   "
              "IN/INmax',3X,'IE(U)',4X,'IE/IEmax',/,3X,'[deg]',5X,'[1/str]',3X,'[1/str]',2X,'[MeV/str]',1X,'[MeV/"
              "str]',14X,'[%]',5X,'[MeV]',7X,'[%]')");
    log.write("(1(1P,E10.4,2X,8(E9.3,1X)))", rows.cells);
    rule(log, '-');
    return sums;
}

/// One quantity by radius: per length, per area, and its running sum.
void Report::byRadius(S::Family family, int NP, int p, const RunningSum &sum) {
    const Bins &FR = task.FR;
    Rows rows;
    for (int j = 0; j <= FR.count(); ++j) {
        Estimate one = j < FR.count() ? scores.bin(family, NP, p, j) : Estimate{};
        rows.add(FR.from(j), j < FR.count() ? one / FR.width(j) : one, j < FR.count() ? one / FR.ringArea(j) : one,
                 sum[j], sum.percent(j));
    }
    log.write("(1(E10.5,1X,6(E10.5,1X)))", rows.cells);
}

Report::Running Report::radii(const Kind &kind, int p) {
    Running sums = running(task.FR, S::RDN, S::RDE, kind.NP, p);
    log.write("(22X,'R A D I A L   D I S T R I B U T I O N')");
    write(kind.byRadius);
    log.write("(5X,'r',7X,'2piN(r)',6X,'+-',8X,'N(r)',8X,'+-',8X,'IN(r)',4X,'IN/INmax',/,3X,'[cm]',6X,'[1/cm]',5X,'[1/"
              "cm]',4X,'[1/cm^2]',3X,'[1/cm^2]',16X,'[%]')");
    byRadius(S::RDN, kind.NP, p, sums.number);
    log.line(dashes21);
    write(kind.energyByRadius);
    log.write("(5X,'r',7X,'2piE(r)',6X,'+-',8X,'E(r)',8X,'+-',8X,'IE(r)',4X,'IE/IEmax',/,3X,'[cm]',5X,'[MeV/"
              "cm]',3X,'[MeV/cm]',2X,'[MeV/cm^2]',1X,'[MeV/cm^2]',4X,'[MeV]',6X,'[%]')");
    byRadius(S::RDE, kind.NP, p, sums.energy);
    return sums;
}

/// What photons leave in 1 cm of air behind the plane.
void Report::dosesByRadius(int p) {
    constexpr double density = 0.0013; // of that air, g/cm3
    const Bins &FR = task.FR;
    RunningSum energy, dose;
    std::vector<Estimate> doses;
    for (int j = 0; j < FR.count(); ++j) {
        Estimate left = scores.bin(S::RDD, Particle::photon, p, j);
        double ring = FR.ringArea(j);
        energy.add(left.value);
        doses.push_back(left * (grayPerMeV / (ring * ring * density)));
        dose.add(doses.back().value * ring);
    }
    doses.push_back({});
    log.line(dashes21);
    log.write("(5X,A)", "Поглощенная энергия (dE) в слое воздуха 1 см на 1 частицу источника");
    log.line(dashes21);
    log.write("(5X,'r',7X,'2pidE(r)',5X,'+-',8X,'dE(r)',7X,'+-',8X,'IdE(r)',2X,'IdE/IdEmax',/,3X,'[cm]',5X,'[MeV/"
              "cm]',3X,'[MeV/cm]',2X,'[MeV/cm^2]',1X,'[MeV/cm^2]',4X,'[MeV]',6X,'[%]')");
    byRadius(S::RDD, Particle::photon, p, energy);
    log.line(dashes21);
    log.write("(5X,A)", "Поглощенная доза (D) в слое воздуха 1 см на 1 частицу источника");
    log.line(dashes21);
    log.write("(5X,'r',10X,'D(r)',7X,'+-',8X,'ID(r)',4X,'ID/IDmax',/,3X,'[cm]',6X,'[Gy/cm^2]',2X,'[Gy/"
              "cm^2]',4X,'[Gy]',7X,'[%]')");
    Rows rows;
    for (int j = 0; j <= FR.count(); ++j) rows.add(FR.from(j), doses[std::size_t(j)], dose[j], dose.percent(j));
    log.write("(1(E10.5,2X,4(E10.5,1X)))", rows.cells);
    rule(log, '-');
}

void Report::times(int NP, int p) {
    const Bins &FTT = task.FTT;
    Rows rows;
    for (int j = 0; j <= FTT.count(); ++j)
        rows.add(FTT.from(j), j < FTT.count() ? scores.bin(S::TMN, NP, p, j) / FTT.width(j) : Estimate{});
    log.write("(25X,'T I M E  D I S T R I B U T I O N')");
    log.write("(5X,'t',10X,'N(t)',6X,'+-N(t)',/,3X,'[ns]',8X,'[1/ns]',5X,'[1/ns]')");
    log.write("(1(1P,E11.4,2X,2(E10.4,2X)))", rows.cells);
}

} // namespace

void ZRN2_NDP(const BarrierHistories &run, const Transport &t, Log &log) { Report(run, t, log).write(); }
