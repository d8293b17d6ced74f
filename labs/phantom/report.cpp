/*
 * Writes the text report of a run, normalized per history or per unit of source weight. PHAN_NDP
 * builds a Report over the log, the run and the transport state and calls its sections in a fixed
 * order. That order carries meaning: the recorder is brought up to date before its tallies are
 * printed, and PHAN_DCALC works out the doses before the sections that read them. Energies come
 * from the sums in PhantomScores, doses from run.doses. closeFiles belongs after the last report,
 * as it closes the recorder's file and then writes its surface distribution.
 */
#include "labs/phantom/report.h"
#include "labs/phantom/layer_files.h"

namespace {

/// A result as the report's short texts show it: 1.23E-05 +- 4.56E-07.
std::string shown(const Estimate &e) { return formatted("(1P,E8.2,' +- ',E8.2)", e.value, e.error); }

// Holds references and one number, N, fixed at construction. A report therefore has to be built
// anew whenever histories have been added, and must not outlive the run it looks at.
class Report {
public:
    // N is 1 before the first history, which keeps the divisions defined. With NSW below 1 it is
    // the number of histories, otherwise the sum of the weights: 1000 histories whose weights add
    // up to 1500 are divided by 1500.
    Report(Log &log, PhantomHistories &run, const Transport &t)
        : log(log)
        , run(run)
        , task(run.task)
        , scores(run.scores)
        , t(t)
        , N(t.NIST < 1             ? 1
            : task.source->NSW < 1 ? double(t.NIST)
                                   : scores.sums.sum(PhantomScores::weights)) {}

    void summary();
    void balance();
    void recorded();
    void fallen();
    void detector();
    void focalDose();
    void beamDetector();
    void alongZ();
    void medicine();
    void moment();

private:
    double mean(std::size_t place) const { return scores.sums.mean(place, N); }
    bool replays() const { return task.source->nameist == "phan_istcalc"; }
    void spectrum(const std::vector<double> &bounds, const std::vector<double> &counts, auto width);
    void recordedKind(int NP);
    void depth(const std::vector<CellMean> &layers, double gray);
    void highest(const std::vector<CellMean> &layers, double gray);

    // Members are initialized in the order of their declaration, and N is computed from task,
    // scores and t, so it has to stay behind them.
    Log &log;
    PhantomHistories &run;
    const PhantomTask &task;
    const PhantomScores &scores;
    const Transport &t;
    const double N; // results are per history, or per unit of the source's weight
};

void Report::summary() {
    log.line(" ЧИСЛО ИСТОРИЙ = ", t.NIST);
    rule(log, '=');
    log.line(" ЧИСЛО СБОЕВ KSBOJ=", t.KSBOJ);
    log.line(" ЧИСЛО СБОЕВ В ГЕОМЕТРИЧЕСКОМ БЛОКЕ NSBOJ=", t.told.geometry);
    // Divided by the number of histories itself and not by N, so with a weighted source it is on
    // another footing than the energies in balance().
    log.line(" Потерянная энергия при сбоях (MeV/hist):", t.NIST > 0 ? t.PESB / double(t.NIST) : 0);
    rule(log, '=');
    // Decays are asked for first, here and further down, so a source that is both a radionuclide
    // and a replayed one is reported as a radionuclide.
    const bool decays = task.source->decays();
    if (decays)
        lines(log, {"             ВНИМАНИЕ!  ИСТОЧНИК- РАДИОНУКЛИД",
                    "    Поэтому нормировка не на 1 частицу, а на 1 распад!", "           .../hist = .../decay"});
    else if (replays())
        lines(log, {"             ВНИМАНИЕ!  СЛОЖНЫЙ ИСТОЧНИК", "          Может иметь несколько типов частиц!",
                    "Нормировка зависит от начального веса. Может быть на 1 частицу/на 1 распад!"});
    else
        lines(log, {"             ВНИМАНИЕ!  ОБЫЧНЫЙ ИСТОЧНИК", "              Нормировка на 1 частицу!",
                    "              .../hist = .../particle"});
    rule(log, '=');
    if (task.rotation.NROT > 0) {
        log.line(" И С Т О Ч Н И К  В Р А Щ А Л С Я");
        log.line(" Число частиц не попавших в геометрию при вращении");
        // Plain sums turned into whole numbers, not means: these are counts for the whole run.
        log.line(" по Y:", std::int64_t(scores.sums.sum(PhantomScores::missesY)));
        log.line(" по Z:", std::int64_t(scores.sums.sum(PhantomScores::missesZ)));
        if (run.turned == 0) log.line(" ВНИМАНИЕ! ПОВОРОТА НЕ БЫЛО: источник не стоит перед плоскостью вращения.");
        rule(log, '-', 34);
    }
    // Both sums are raw. Divided by histories and by weight they give two means that differ once
    // weights are not 1: an energy sum of 3 with 2 histories and a weight of 3 prints 1.5 and 1.
    double WNS = scores.sums.sum(PhantomScores::weights), energy = scores.sums.sum(PhantomScores::energies);
    log.line("             Число историй(частиц/распадов) N hist =", t.NIST);
    log.write("(5X,'CУMMAPHЫЙ BEC ИCTOЧHИKA(ЧИСЛО ЧАСТИЦ/РАСПАДОВ) WNS =',E12.5)", WNS);
    log.line("Средняя эн-я источника(суммаEi*Wi/Nist) (МэВ)=", float(t.NIST > 0 ? energy / double(t.NIST) : 0));
    log.line("Средняя эн-я частицы(суммаEi*Wi/суммаWi)(МэВ)=", float(WNS > 0 ? energy / WNS : 0));
    rule(log, '=');
    if (decays) {
        lines(log, {"       ИСТОЧНИК- РАДИОНУКЛИД. ВСЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 РАСПАД.",
                    "                            .../hist = .../decay"});
    } else if (replays()) {
        log.line("                      ИСТОЧНИК- РАССЧИТАННЫЙ.");
        if (task.source->NSW == 0) log.line("            ВСЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 ЧАСТИЦУ ИСТОЧНИКА");
        log.line("                     .../hist = .../particle");
    } else {
        // NP0 indexes this table directly, so it must lie from 0 to 3 for a source that neither
        // decays nor replays.
        constexpr const char *kinds[] = {
            "                        ИСТОЧНИК ФОТОНОВ", "                        ИСТОЧНИК ЭЛЕКТРОНОВ",
            "                        ИСТОЧНИК ПОЗИТРОНОВ", "                        ИСТОЧНИК ПРОТОНОВ"};
        lines(log, {"        ВСЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 ЧАСТИЦУ ИСТОЧНИКА",
                    "                            .../hist = .../particle", kinds[task.source->NP0]});
    }
    rule(log, '-');
}

// Adds up what left the phantom, then what its zones absorbed, and prints the sum of both. The
// total is built from the unrounded values, not from the floats that are logged.
void Report::balance() {
    // The running total starts with the energy of stopped photons, so they enter the balance
    // although they belong to none of the three sides.
    double escaped = mean(PhantomScores::stoppedPhotons);
    log.line(" Энергия остановившихся фотонов (MeV/hist):", escaped);
    constexpr std::pair<PhantomScores::Side, const char *> sides[] = {
        {PhantomScores::aside, " Энергия, вышедшая за боковую поверхность (MeV/hist):"},
        {PhantomScores::forward, " Энергия, вышедшая вперед (MeV/hist):"},
        {PhantomScores::backward, " Энергия, вышедшая назад (MeV/hist):"}};
    for (auto [side, title] : sides) {
        rule(log, '-', 34);
        log.line(title);
        double all = 0;
        for (auto [group, name] : {std::pair{PhantomScores::electrons, " от e(-)+e(+) ="},
                                   {PhantomScores::photons, " от  фотонов  ="},
                                   {PhantomScores::protons, " от  протонов ="}}) {
            double energy = mean(PhantomScores::escape(side, group));
            log.line(name, float(energy));
            all += energy;
        }
        log.line("      ВСЯ     =", float(all));
        escaped += all;
    }
    rule(log, '-', 34);
    log.line(" Вся вышедшая энергия (MeV/hist)=", float(escaped));
    rule(log, '=');

    log.line(" Номер зоны по Z и поглощенная в ней энергия (MeV/hist):");
    log.write("(A)", "");
    Estimate all;
    std::string row;
    for (int i = 1; i <= task.phantom.LZ; ++i) {
        // Zones count from 1, and the sums keep zone i at offset i from PhantomScores::zones.
        std::size_t place = PhantomScores::zones + std::size_t(i);
        Estimate zone{mean(place), scores.sums.error(place, N)};
        row += formatted("(I3,') ',1P,E10.4,1X,'+- ',E10.4)", i, zone.value, zone.error);
        // Errors are added as they are, not in squares: 0.3 and 0.4 give 0.7, not 0.5. This bounds
        // the error of the total however the zones depend on one another.
        all.value += zone.value, all.error += zone.error;
        // Two zones share a row, and exchange empties it for the next pair. With LZ 5 the last row
        // holds zone 5 alone.
        if (i % 2 == 0 || i == task.phantom.LZ) log.write("(A)", std::exchange(row, ""));
    }
    rule(log, '=');
    log.write("(' Энергия, поглощенная во всех зонах (MeV/hist)= ',1P,E10.4,1X,'+- ',E10.4)", all.value, all.error);
    rule(log, '=');
    log.line(" Энергия поглощенная + вышедшая(баланс) (MeV/hist)=", float(all.value + escaped));
    rule(log, '=');
}

/// Rows of a distribution, its counts over the widths of their intervals, and its closing bound.
void Report::spectrum(const std::vector<double> &bounds, const std::vector<double> &counts, auto width) {
    // bounds has one entry more than there are intervals, and a row pairs a count with the lower
    // bound of its interval. A count of 50 in a width of 0.5 with N 1000 prints 0.1. The list must
    // not be empty, since its last bound is written after the loop.
    for (std::size_t i = 0; i + 1 < bounds.size(); ++i)
        log.write("(1P,E11.4,2X,E11.4)", bounds[i], counts[i] / (width(i) * N));
    log.write("(1P,E11.4)", bounds.back());
}

// Prints the number, spectrum, angles and positions of one kind. NP indexes both the titles and
// the tallies, so it has to be 0 to 3. The tallies must be current, which recorded() ensures by
// appending first.
void Report::recordedKind(int NP) {
    struct Kind {
        const char *title, *number, *share;
    };
    constexpr Kind kinds[] = {
        {"                                Ф О Т О Н Ы", "Число фотонов =", "Вес 1 фотона на 1 первичную частицу ="},
        {"                             Э Л Е К Т Р О Н Ы",
         "Число электронов =", "Вес 1 электр. на 1 первичную частицу ="},
        {"                              П О З И Т Р О Н Ы",
         "Число позитронов =", "Вес 1 позитр. на 1 первичную частицу ="},
        {"                                П Р О Т О Н Ы",
         "Число протонов =", "Вес 1 протона на 1 первичную частицу ="}};
    const RecorderTask &recorder = task.recorder->task;
    const RecorderTally &tally = task.recorder->tallies[std::size_t(NP)];
    const Kind &kind = kinds[NP];
    if (!recorder.keeps(NP)) return;
    // Tables need at least 100 photons, or 101 particles of another kind. Below that, a kind
    // leaves nothing, except positrons when NP_PART is not 5: they leave a line with number and
    // weight, though not at exactly 100.
    if (tally.N < (NP == Particle::photon ? 100 : 101)) {
        if (NP != Particle::positron || recorder.NP_PART == 5 || tally.N == 100) return;
        log.line(kind.number, tally.N, "  Суммарный вес =", float(tally.QSUM));
        rule(log, '-');
        return;
    }
    log.line(kind.title);
    log.line(kind.number, tally.N, "  Суммарный вес =", float(tally.QSUM));
    // A bare count per history; the tables that follow use the weighted tallies over N instead.
    log.line(kind.share, float(double(tally.N) / double(t.NIST)));
    rule(log, '-');
    log.line("                   Нормировка на 1-ну историю/распад");
    rule(log, '-');

    log.line("       С П Е К Т Р");
    rule(log, '-', 30);
    lines(log, {"     E           N(E)", "    MeV         1/MeV"});
    const EvenBins &energies = NP == Particle::photon ? recorder.photons : recorder.charged;
    // Bins of equal width need no index. The inner lambda refers to the bins themselves, so they
    // have to live until spectrum has returned, as the recorder's own do.
    auto width = [](const EvenBins &bins) { return [&](std::size_t) { return bins.width; }; };
    spectrum(energies.bounds(), tally.SP, width(energies));
    rule(log, '-');
    // The widths cancel when a density is integrated over its intervals, so the counts over N add
    // up to the integral directly.
    double whole = 0;
    for (double count : tally.SP) whole += count / N;
    log.line(" ИНТЕГРАЛ от СПЕКТРА =", float(whole));
    rule(log, '-');

    log.line(" УГЛОВОЕ РАСПРЕДЕЛЕНИЕ");
    rule(log, '-', 30);
    lines(log, {"     U           N(U)", "    deg         1/str"});
    // Built from the same bounds as the table, so that index i means the same interval in both.
    // Equal steps in degrees cover unequal solid angles, hence a divisor for each interval.
    Bins angles(recorder.angles.bounds());
    spectrum(recorder.angles.bounds(), tally.UG, [&](std::size_t i) { return angles.solidAngle(int(i)); });
    rule(log, '-');

    if (recorder.NTYP_PI == RecorderTask::circle) {
        log.line(" РАДИАЛЬНОЕ РАСПРЕДЕЛЕНИЕ");
        rule(log, '-', 30);
        lines(log, {"     R           f(R)", "    cm          1/cm^2"});
        Bins radii(recorder.radii.bounds());
        // Rings of equal width differ in area, pi and 3 pi cm^2 for radii 0 to 1 and 1 to 2, so
        // each count gets its own divisor.
        spectrum(recorder.radii.bounds(), tally.RAD, [&](std::size_t i) { return radii.ringArea(int(i)); });
    } else {
        log.line(" РАСПРЕДЕЛЕНИЯ по X и Y");
        rule(log, '-', 30);
        lines(log, {"       X           N(X)          Y           N(Y)",
                    "      cm           1/cm         cm          1/cm"});
        const EvenBins &X = recorder.x, &Y = recorder.y;
        // X and Y share rows although their numbers of intervals may differ, and the shorter one
        // is filled up with zeros. With 2 intervals in X and 4 in Y there are five rows: the third
        // closes X with its last bound and a 0, the last two have zeros for X.
        auto bound = [](const EvenBins &bins, int i) { return i <= bins.n ? bins.bound(i) : 0; };
        auto value = [&](const EvenBins &bins, const std::vector<double> &counts, int i) {
            return i < bins.n ? counts[std::size_t(i)] / (bins.width * N) : 0;
        };
        for (int i = 0; i <= std::max(X.n, Y.n); ++i)
            log.write("(1P,4E13.4)", bound(X, i), value(X, tally.XD, i), bound(Y, i), value(Y, tally.YD, i));
    }
    rule(log, '-');
}

// Does more than print: it makes the recorder write out what it still holds. Without a recorder it
// leaves no trace in the report.
void Report::recorded() {
    if (!task.recorder) return;
    // Has to come first. It moves the waiting particles into the file and the tallies, and it can
    // also fail, which the next message finds out by asking whether the file is still open.
    task.recorder->append(t);
    rule(log, '=');
    log.line(task.recorder->isWritten() ? "                       Файл источника записан."
                                        : "         ОШИБКА! Файл источника не записан до конца.");
    log.line(" Число частиц в источнике = ", task.recorder->NPR_WR);
    log.line(" Число историй/распадов   =", t.NIST);
    rule(log, '=');
    log.line("      Д А Н Н Ы Е, Р А С С Ч И Т А Н Н Ы Е  Д Л Я  И С Т О Ч Н И К А");
    rule(log, '-');
    constexpr const char *numbers[] = {
        " Число фотонов    =", " Число электронов =", " Число позитронов =", " Число протонов   ="};
    // The short list names the four kinds even when the recorder does not keep one of them;
    // recordedKind sorts those out afterwards.
    for (std::size_t NP = 0; NP < 4; ++NP) {
        const RecorderTally &tally = task.recorder->tallies[NP];
        log.line(numbers[NP], tally.N, " Суммарный вес =", float(tally.QSUM));
    }
    rule(log, '-');
    for (int NP = 0; NP < 4; ++NP) recordedKind(NP);
}

// A negative NP_XYEPART switches this section off. Otherwise it selects the title, where 4 stands
// for electrons and positrons together.
void Report::fallen() {
    const LayerParticles &layer = task.layer;
    if (layer.NP_XYEPART < 0) return;
    constexpr const char *kinds[] = {"    для ФОТОНОВ", "    для ЭЛЕКТРОНОВ", "    для ПОЗИТРОНОВ", "    для ПРОТОНОВ",
                                     "    для ЭЛЕКТРОНОВ+ПОЗИТРОНОВ"};
    log.line("Рассчитано (X,Y) распределение частиц, падающих на n-й слой ОД и их спектр");
    log.line("         Номер слоя =", layer.NZ_XYEPART);
    log.line(" СПЕКТР ЧАСТИЦ, ПАДАЮЩИХ НА n-й СЛОЙ ОД (На 1-ну историю)");
    log.line(kinds[layer.NP_XYEPART]);
    rule(log, '-', 30);
    lines(log, {"     E           N(E)", "    MeV         1/MeV"});
    std::vector<double> counts;
    double number = 0;
    // emplace_back returns the element just stored, so one statement fills the list and adds to
    // the total. The counts stay unnormalized here because spectrum divides by N.
    for (std::size_t i = 0; i < scores.layerSpectrum.size(); ++i)
        number += counts.emplace_back(scores.layerSpectrum.sum(i));
    spectrum({layer.E_XY.begin(), layer.E_XY.end()}, counts, [&](std::size_t i) { return layer.E_XY.width(int(i)); });
    rule(log, '-');
    // The sum of weights can leave N at 0, hence the test.
    log.line(" ИНТЕГРАЛ от СПЕКТРА =", float(N > 0 ? number / N : 0));
    log.line(" ЧИСЛО ЧАСТИЦ =", std::int64_t(number));
    std::string trouble = task.results.empty() ? "" : PHAN_NDPXY1OD(task, scores, task.results, t.NIST);
    log.line(trouble.empty() ? "Файл (X,Y) распределения частиц, падающих на n-й слой ОД создан" : trouble);
    rule(log, '-');
}

// Needs the doses of PHAN_DCALC and a detector; PHAN_NDP calls it after the one and only with the
// other.
void Report::detector() {
    const MainDetector &d = task.detector;
    const PhantomDoses &doses = run.doses;
    double energy = 0;
    for (const CellMean &layer : doses.layers) energy += layer.value;
    log.line("Вся поглощ-я энергия в детекторе(МэВ/hist) =", float(energy));
    log.line("Масса детектора (г) =", float(d.AM_DET()));
    // Energy over mass is MeV per gram, which the constant turns into gray. This is the mean over
    // the whole detector, not a mean of cell doses weighted in some other way.
    log.line("Средняя доза по всему дет-ру [Gy/hist] =", float(energy * grayPerMeV / d.AM_DET()));
    rule(log, '-');
    // With no dose anywhere there is no highest cell to locate, so the point is left out.
    if (doses.DMAX_DET.dose.value > 0) {
        Position p = doses.centre(doses.DMAX_DET);
        log.line("MAX доза в основном детекторе находится в точке");
        log.line(" x, y, z [mm]: ", formatted("(F6.1,';',F6.1,';',F6.1)", p.X, p.Y, p.Z));
        log.line("MAX доза в детекторе [Гр/част] = ", shown(doses.DMAX_DET.dose));
        rule(log, '-');
    }
}

// Prints the prescribed dose whenever a focal dose is asked for, but the calculated one only when
// focalCell() agrees.
void Report::focalDose() {
    if (task.NFOCDOSE < 1) return;
    const MainDetector &d = task.detector;
    const Position &p = task.focus, &iso = task.rotation.iso;
    log.line("(FD) ОЧАГОВАЯ ДОЗА (точка с заданной дозой/focal dose):");
    log.write("('   Координаты в детекторе X,Y,Z(mm):',1P,3E10.3)", p.X, p.Y, p.Z);
    // The isocentre is moved to the detector's origin and taken from cm to mm, to match the focal
    // point above: an X of 5 with X0_DET at 2 prints 30.
    if (task.rotation.NROT > 0)
        log.write("('(Iso)Координаты изоцентра X,Y,Z(mm):',1P,3E10.3)", 10 * (iso.X - d.X0_DET),
                  10 * (iso.Y - d.Y0_DET), 10 * (iso.Z - d.ZDET1));
    log.line("Доза FD заданная (Gy) =", float(task.FOCDOSE));
    if (task.focalCell())
        log.write("(' Доза рассчитанная (Gy/hist) =',1P,E10.3,' +- ',E10.3)", run.doses.D_FD.value,
                  run.doses.D_FD.error);
    rule(log, '-');
}

// Joins the dose per history to time through the beam detector. Without one, just the closing rule
// is written.
void Report::beamDetector() {
    const PhantomDoses &doses = run.doses;
    if (task.beam.NBD > 0) {
        log.line("(РОД/BD) РЕАЛЬНЫЙ ОПОРНЫЙ ДЕТЕКТОР (детектор пучка/beam detector):");
        log.line("Мощность дозы (Gy/s) =", float(task.D_RODET));
        log.line("(РИД/SDD) (расстояние источник детектор (cm) =", float(task.SDD));
        rule(log, '-');
        log.line("(ПОД) ПРОГРАММНЫЙ ОПОРНЫЙ ДЕТЕКТОР (детектор пучка/beam detector):");
        log.write("(' Мощность дозы (Gy/s) =',1P,E10.3)", task.D_PROG);
        log.write("(' РИП (расстояние источник поверхность (cm) =',1P,E10.3)", task.beam.DIST_BD);
        log.write("(' Доза (Gy/hist) =',1P,E10.3,' +- ',E10.3)", doses.DO_BD.value, doses.DO_BD.error);
        rule(log, '-');
        const char *rate = "                  dD/dt [Gy/s] = ";
        // A positive TFD tells that an irradiation time could be worked out; the rate and time at
        // the focal point are left out otherwise.
        if (doses.TFD.value > 0) {
            log.line("Мощность дозы в точке FD при заданной мощности дозы ПОД:");
            log.line(rate, shown(doses.rate(doses.D_FD)));
            log.write("(' Время облучения до FD с учетом ПОД (s) =',1P,E10.3,' +- ',E10.3)", doses.TFD.value,
                      doses.TFD.error);
            rule(log, '=');
        }
        // The rate is computed once and serves as the condition too. The dose over the irradiation
        // additionally needs TFD, so it is tested separately.
        if (Estimate most = doses.rate(doses.DMAX_DET.dose); most.value > 0) {
            log.line("MAX доза в детекторе");
            log.line(rate, shown(most));
            rule(log, '-');
            if (doses.TFD.value > 0)
                log.line("MAX доза в детекторе за время облучения [Gy] = ", shown(doses.during(most)));
        }
    }
    rule(log, '=');
}

// Of equal layers the first wins, so a detector without any energy gives layer 0. Callers index
// with the result, which requires a list that is not empty.
static std::size_t highestOf(const std::vector<CellMean> &layers) {
    auto most = std::max_element(layers.begin(), layers.end(), [](auto &a, auto &b) { return a.value < b.value; });
    return std::size_t(most - layers.begin());
}

/// The table of energy and dose along Z; `gray` turns the energy of a layer into its dose.
void Report::depth(const std::vector<CellMean> &layers, double gray) {
    // With no energy at all the percentages are divided by 1 and print as 0.
    const double DZ = task.detector.DZ_DET(), most = layers[highestOf(layers)].value, whole = most > 0 ? most : 1;
    lines(log, {"      Z          dE         +-      dE/dEmax    <D>(z)      +-        dE/dZ",
                "    [cm]       [MeV]      [MeV]       [%]        [Gy]      [Gy]      [MeV/cm]"});
    // Goes one row past the last layer: a row starts at the front face of its layer, and the extra
    // one, filled with zeros, marks the far end. Three layers of 0.5 cm give rows at 0, 0.5, 1 and
    // 1.5.
    for (std::size_t k = 0; k <= layers.size(); ++k) {
        Estimate E = k < layers.size() ? layers[k] * 1 : Estimate{};
        log.write("(1P,E12.5,1X,6(E10.4,1X))", double(k) * DZ, E.value, E.error, 100 * E.value / whole, E.value * gray,
                  E.error * gray, E.value / DZ);
    }
    rule(log, '-');
}

// Names the layer by its two faces, so index 2 with layers of 0.5 cm prints 1 to 1.5. It should
// get the same gray as the depth() call for these layers, or the dose will not agree with the
// table.
void Report::highest(const std::vector<CellMean> &layers, double gray) {
    std::size_t k = highestOf(layers);
    const double DZ = task.detector.DZ_DET(), most = layers[k].value;
    log.write("(' MAX значение в слое по Z от Z1 до Z2(cm):',E11.4,' - ',E11.4)", double(k) * DZ, double(k + 1) * DZ);
    log.line(" dEmax(MeV) =", float(most));
    log.line("   Dmax(Gy) =", float(most * gray));
}

// Up to three tables along Z: whole layers, the central column of cells, and a column three by
// three cells wide. Only the divisor for the dose changes between them, as the mass grows with the
// area.
void Report::alongZ() {
    const MainDetector &d = task.detector;
    const PhantomDoses &doses = run.doses;
    log.line("                     РАСПРЕДЕЛЕНИЯ ВДОЛЬ Z");
    rule(log, '-');
    lines(log, {"dE- распределение поглощ-й энергии по Z дет-ра, интегральной по X&Y",
                "<D>(z)-распределение дозы по Z дет-ра, усредненной по всему слою dZ",
                "           Слой dZ детектора = DZ_DET*(2.*X_DET)*(2.*Y_DET)",
                "dE/dz - поглощенная на 1 см энергия по оси Z дет-ра, интегральная по XY",
                "                       Все на 1 частицу/распад"});
    rule(log, '-');
    // A layer has an equal share of the detector's mass: 100 g in 50 layers makes 2 g, and the
    // energy of a layer is divided by that.
    double gray = grayPerMeV / (d.AM_DET() / d.NLAY_Z), energy = 0;
    depth(doses.layers, gray);
    for (const CellMean &layer : doses.layers) energy += layer.value;
    log.line(" Проверка");
    log.line("Вся поглощ-я энергия (МэВ) =", float(energy));
    rule(log, '-');
    highest(doses.layers, gray);
    rule(log, '=');
    if (!task.NPR1_NDP) return;

    // Cells count from 1. Five cells give the middle one, 3; four have no middle and give 3 as
    // well, the upper of the central two.
    const int IX = std::min(d.NX_DET / 2 + 1, d.NX_DET), IY = std::min(d.NY_DET / 2 + 1, d.NY_DET);
    // Adds up a square of 2 * around + 1 cells a side in every layer. It does not test the edges
    // itself, so the caller must be sure that the neighbours exist.
    auto column = [&](int around) { // of the central cell and its neighbours
        std::vector<CellMean> layers(std::size_t(d.NLAY_Z));
        for (int IZ = 1; IZ <= d.NLAY_Z; ++IZ)
            for (int x = -around; x <= around; ++x)
                for (int y = -around; y <= around; ++y) layers[std::size_t(IZ) - 1] += doses.cell(IX + x, IY + y, IZ);
        return layers;
    };
    // Describes the block of n by n cells that the next table adds up, which is why n enters the
    // volume twice.
    auto sizes = [&](int n) {
        rule(log, '-');
        log.line(" dX(cm)=", float(n * d.DX_DET()));
        log.line(" dY(cm)=", float(n * d.DY_DET()));
        log.line(" dZ(cm)=", float(d.DZ_DET()));
        log.line(" dXdYdZ(cm^3)=", float(n * n * d.DX_DET() * d.DY_DET() * d.DZ_DET()));
        rule(log, '-');
    };
    lines(log, {"dE- распределение поглощ-й энергии по Z дет-ра в 1 вокселе (dZdXdY)",
                "<D>(z)-распределение дозы по Z дет-ра, усредненной в 1 вокселе",
                "dE/dz- поглощенная энергия вдоль оси Z дет-ра в слое 1 воксель",
                "                     Все на 1 частицу/распад"});
    sizes(1);
    std::vector<CellMean> centre = column(0);
    depth(centre, doses.CF_VOX());
    highest(centre, doses.CF_VOX());
    rule(log, '-');
    // The wider column is left out for small grids; from 11 cells each way the neighbours of the
    // central cell are there.
    if (d.NX_DET < 11 || d.NY_DET < 11) return;
    lines(log, {"Распределение поглощ-й энергии и дозы по Z дет-ра в прямоугольном слое",
                "        dX*dY по центру пучка (3 слоя по X * 3 слоя по Y)",
                "                      Все на 1 частицу/распад"});
    sizes(3);
    // Nine cells have nine times the mass of one, so the factor for a single cell is divided by 9
    // and the result is their mean dose.
    depth(column(1), doses.CF_VOX() / 9);
}

// Repeats the main figures in the form used for treatment planning. It depends on the beam
// detector, and without it ends after a short message.
void Report::medicine() {
    const PhantomDoses &doses = run.doses;
    const Rotation &rotation = task.rotation;
    auto value = [&](const Estimate &e) { log.line("        " + shown(e)); };
    rule(log, '#');
    log.line("                   ДАННЫЕ ДЛЯ МЕДИЦИНСКОГО АНАЛИЗА");
    rule(log, '#');
    moment();
    if (task.beam.NBD < 1) {
        log.line(" ДАННЫХ ДЛЯ МЕДИЦИНСКОГО АНАЛИЗА НЕТ, т.к. НЕ ЗАДАН ДЕТЕКТОР ПУЧКА");
        rule(log, '#');
        return;
    }
    constexpr const char *kinds[] = {" Первичные частицы ФОТОНЫ", " Первичные частицы ЭЛЕКТРОНЫ",
                                     " Первичные частицы ПОЗИТРОНЫ", " Первичные частицы ПРОТОНЫ"};
    log.line("             ЧИСЛО ИСТОРИЙ = ", t.NIST);
    if (task.source->NP0 < 4) log.line(kinds[task.source->NP0]); // replayed ones may be of several kinds
    rule(log, '-');

    log.line("      Т И П    О Б Л У Ч Е Н И Я");
    // NROT is tested first, so KROT matters only for a rotated source: 1 means a continuous arc
    // from U1 to U2, another value a list of fixed directions with their probabilities, paired by
    // index.
    if (rotation.NROT < 1) {
        log.line(" Статическое однопольное");
        log.line(" Направление оси пучка вдоль оси Z (0 град)");
    } else if (rotation.KROT == 1) {
        log.line(" Ротационное от U1 до U2 относительно оси Z");
        log.line(" U1(град) =", rotation.U1);
        log.line(" U2(град) =", rotation.U2);
    } else {
        log.line(" Статическое многопольное.");
        log.line(" Число направлений =", rotation.U.size());
        for (std::size_t k = 0; k < rotation.U.size(); ++k)
            log.write("('Направление(град) = ',F6.1,'   Относит-я вероятность = ',F5.3)", rotation.U[k],
                      rotation.P_ROT[k]);
    }
    rule(log, '-');

    log.line(" (BD) BEAM DETECTOR. РЕАЛЬНЫЙ ДЕТЕКТОР ПУЧКА (ОПОРНЫЙ ДЕТЕКТОР)");
    log.line("(SBD) Расстояние от источника (см) =", float(task.SDD));
    log.line("(PBD) Мощность поглощенной дозы (Гр/с) =", float(task.D_RODET));
    rule(log, '-');
    log.line(" ПРОГРАММНЫЙ ДЕТЕКТОР ПУЧКА (ОПОРНЫЙ ДЕТЕКТОР)");
    log.line(" (Zo) Расстояние от источника (см) =", task.beam.DIST_BD);
    log.line(" (Po) Планируемая мощность поглощенной дозы (Гр/с) =", float(task.D_PROG));
    log.line(" (Do) Рассчитанная доза на 1 частицу источника (Гр/частицу)");
    log.write("('   Do(Гр/част) = ',1P,E10.3,' +- ',E9.2)", doses.DO_BD.value, doses.DO_BD.error);
    rule(log, '-');

    if (task.focalCell()) {
        log.line(" (FD) FOCAL DOSE. ОЧАГОВАЯ ДОЗА");
        log.line(" Координаты FD в системе координат детектора (СКД)");
        log.line("   X (мм) =", task.focus.X);
        log.line("   Y (мм) =", task.focus.Y);
        log.line("   Z (мм) =", task.focus.Z);
        log.line(" Заданная величина FD (Гр) =", float(task.FOCDOSE));
        log.line(" Рассчитанная доза в т. FD на 1 частицу источника (Гр/частицу)");
        log.write("('   D(Гр/част) = ',1P,E10.3,' +- ',E9.2)", doses.D_FD.value, doses.D_FD.error);
        if (doses.TFD.value > 0) {
            log.line(" Время облучения до достижения FD (TFD)");
            log.write("('   TFD(c) = ',1P,E10.3,' +- ',E9.2)", doses.TFD.value, doses.TFD.error);
            // A single direction would contribute the whole dose, so the split starts at two. A
            // share of 0.25 with a TFD of 80 s prints 20; fractions of a second are cut off.
            for (std::size_t k = 0; rotation.U.size() > 1 && k < rotation.U.size(); ++k) {
                double share = doses.DFOC_U[k].value / doses.D_FD.value;
                log.write("('Направление(град) = ',F6.1,'   Вклад в FD = ',F5.3,'   Вклад в TFD(c) = ',I4)",
                          rotation.U[k], share, std::int64_t(doses.TFD.value * share));
            }
        }
        rule(log, '-');
    }

    if (!doses.regions.empty()) log.line("==================== ДАННЫЕ В ОБЛАСТЯХ =======================");
    for (std::size_t i = 0; i < doses.regions.size(); ++i) {
        const PhantomDoses::RegionDose &region = doses.regions[i];
        log.line("----- ОБЛАСТЬ № = ", formatted("(I2)", i + 1));
        log.line("Величина средней дозы в области [Гр/частицу]:");
        value(region.DAREA);
        log.line("\"Интегральная доза\" (поглощенная энергия) в области [Дж/частицу]:");
        value(region.IDAREA);
        // Positive only when there is both a dose and an irradiation time, so the totals over the
        // treatment vanish together when either is missing.
        if (Estimate dose = doses.during(doses.rate(region.DAREA)); dose.value > 0) {
            log.line("Величина средней дозы в области за время облучения (TFD) [Гр]:");
            value(dose);
            log.line("\"Интегральная доза\" в области за время облучения (TFD) [Дж]:");
            // Gray is joule per kilogram, so the product is in joules provided that AM_AREA is in
            // kilograms.
            value(dose * region.AM_AREA);
        }
        rule(log, '-');
    }
    rule(log, '#');
}

// Stamps the current time; it opens the medical section and closes the whole report.
void Report::moment() {
    logNow(log);
    rule(log, '-');
}

} // namespace

// Can be called repeatedly during a run, but not without effects: it appends to the recorder,
// recalculates the doses and writes the dose file if there is one.
void PHAN_NDP(Log &out, PhantomHistories &run, const Transport &t) {
    const PhantomTask &task = run.task;
    Report report(out, run, t);
    report.summary();
    report.balance();
    report.recorded();
    report.fallen();
    // Everything below reads run.doses, so this has to precede the dose file and the detector
    // sections.
    run.doses.PHAN_DCALC(t.NIST);
    // Hands over one layer, NZ_YXDOSE, through a function that looks up a cell's dose by X and Y.
    if (task.doseFile)
        task.doseFile->write(t.NIST, task.detector,
                             [&](int IX, int IY) { return run.doses.cell(IX, IY, task.doseFile->NZ_YXDOSE).value; });
    if (task.detector) report.detector();
    // These two run without a detector as well, since they test their own conditions.
    report.focalDose();
    report.beamDetector();
    if (task.detector) report.alongZ();
    if (task.NPR2_NDP) report.medicine();
    rule(out, '-');
    report.moment();
}

// The recorder's file is closed before the surface is written. After this isWritten() is false,
// and a further report would call the file incomplete, so this comes last. The returned text is
// the trouble with the surface, empty when there was none.
std::string closeFiles(PhantomHistories &run, const Transport &t) {
    std::string trouble;
    if (run.task.recorder) {
        run.task.recorder->close();
        trouble = run.task.recorder->writeSurface(t, run.task.source->decays());
        if (!trouble.empty()) t.log.line(trouble);
    }
    if (run.task.doseFile) run.task.doseFile->close();
    return trouble;
}
