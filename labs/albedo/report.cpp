#include "labs/albedo/report.h"
#include "labs/albedo/scoring.h"
#include "labs/shared/source_report.h"
#include "labs/shared/substances.h"
#include "platform/files/codepage.h"
#include "scoring/report.h"

namespace {

void across(Log &log, char mark, int width) { log.line(std::string(std::size_t(width), mark)); }

constexpr const char *kinds = "(16X,'Ф о т о н ы',6X,'Э л е к т р о н ы   П о з и т р о н ы    П р о т о н ы')";

void reportSource(const AlbedoTask &task, Log &log) {
    static constexpr const char *primary[] = {
        "                        Первичное излучение ФОТОНЫ", "                     Первичное излучение ЭЛЕКТРОНЫ",
        "                     Первичное излучение ПОЗИТРОНЫ", "                       Первичное излучение ПРОТОНЫ"};
    const BeamSource &source = task.source;
    log.line(primary[source.NP0]);
    reportEnergy<double>(source, log);
    if (source.num_ist_e == BeamSource::xrayTube) {
        log.line("<E>[кэВ] =", source.meanEnergy * 1000);
        log.line("2/3Emax[кэВ] =", source.effectiveEnergy * 1000);
    } else if (source.num_ist_e != BeamSource::mono) {
        log.line("<E>[МэВ] =", source.meanEnergy);
    }
    reportAngles(source, log);
}

void reportBarrier(const AlbedoTask &task, Log &log) {
    const auto &[first, second] = task.layers;
    auto substance = [](int NV) { return part(substanceItems[std::size_t(NV) + 1], 4, 19); }; // name and density
    if (task.LZ == 1) {
        log.line("Барьер однородный");
        if (!task.hidden) log.line(fit("Вещество (г/см^3) - " + substance(first.NV), 50));
    } else {
        log.line("Барьер двухслойный");
        log.line("Вещество 1-го слоя (г/см^3) - " + substance(first.NV));
        log.line("Вещество 2-го слоя (г/см^3) - " + substance(second.NV));
        log.line("Толщина 1-го слоя d1[мм] =", 10 * first.d);
        log.line("Толщина 2-го слоя d2[мм] =", 10 * second.d);
    }
    log.line("Толщина всего барьера d [мм] =", 10 * task.DZ());
}

/// Of the source's kind, and of those that it sets free.
void reportMeanEnergies(const AlbedoScores &scores, Log &log) {
    static constexpr const char *texts[] = {"<E>[МэВ] отраж-х   фотонов  =", "<E>[МэВ] отраж-х электронов =",
                                            "<E>[МэВ] отраж-х позитронов =", "<E>[МэВ] отраж-х  протонов  ="};
    static const std::vector<int> reflected[] = {{Particle::photon, Particle::electron},
                                                 {Particle::electron, Particle::photon},
                                                 {Particle::positron, Particle::photon},
                                                 {Particle::proton, Particle::electron, Particle::photon}};
    for (int NP : reflected[scores.task.source.NP0]) log.line(texts[NP], scores.meanEnergy(NP));
}

void reportKind(const AlbedoScores &scores, int NP, Log &log) {
    static constexpr const char *names[] = {
        "                              Ф О Т О Н Ы", "                           Э Л Е К Т Р О Н Ы",
        "                           П О З И Т Р О Н Ы", "                             П Р О Т О Н Ы"};
    log.line(names[NP]);
    log.line(" ");
    log.line("    d(мм)       An       +-wAn        Ae       +-wAe       Ad       +-wAd");
    for (int k = 0; k < AlbedoTask::NZRI; ++k) {
        if (scores.task.LZ == 2 && k == 0) log.line("* 1-е вещество");
        if (scores.task.LZ == 2 && k == scores.task.inFirst()) log.line("* 2-е вещество");
        Rows row;
        row.add(10 * scores.ZRI[std::size_t(k)], scores.albedo(NP, byNumber, k), scores.albedo(NP, byEnergy, k),
                scores.albedo(NP, byDose, k));
        log.write("(7E11.4)", row.cells);
    }
}

// ---- spectra
using Depth = AlbedoScores::Depth;

/// Particles in the whole spectrum of a kind, per source particle.
double integral(const AlbedoScores &scores, Depth depth, int NP) {
    double sum = 0;
    for (int j = 0; j < scores.E_SPK.count(); ++j) sum += scores.spectrum(depth, NP, j).value * scores.E_SPK.width(j);
    return sum;
}

void integralsTitle(Log &log) {
    across(log, '-', 78);
    log.line("                                 Интегралы от спектров");
}

/// Up to 100 intervals: with errors.
void spectraWithErrors(const AlbedoScores &scores, Depth depth, Log &log) {
    log.write(kinds);
    log.write("('  E(МэВ)    N(E) +-wN(E),1/МэВ  N(E) +-wN(E),1/МэВ  N(E) +-wN(E),1/МэВ  N(E) +-wN(E),1/МэВ')");
    log.line(" ");
    constexpr Format format = "(1P,E10.4,4(2X,1P,E9.3,1X,1P,E8.2))";
    for (int j = 0; j < scores.E_SPK.count(); ++j) {
        Rows row;
        row.add(scores.E_SPK.from(j));
        for (int NP = 0; NP < 4; ++NP) row.add(scores.spectrum(depth, NP, j));
        log.write(format, row.cells);
    }
    log.write("(1P,E10.4)", scores.E_SPK.last());
    integralsTitle(log);
    log.write(kinds);
    Rows sums;
    for (int NP = 0; NP < 4; ++NP) sums.add(integral(scores, depth, NP));
    log.write("(16X,4(E10.4,10X))", sums.cells);
}

/// More intervals: one value a kind, or two of a barrier of two substances.
void spectraWithoutErrors(const AlbedoScores &scores, Log &log) {
    const bool two = scores.task.LZ == 2;
    const char *names = "                  Фотоны       Электроны      Позитроны       Протоны";
    if (two) {
        log.line("               1- от всего барьера, 2- от второго вещества ");
        across(log, '-', 78);
        log.write("(16X,'Ф о т о н ы',7X,'Э л е к т р о н ы    П о з и т р о н ы      П р о т о н ы')");
        log.write("('  E(МэВ)        N(E), 1/МэВ          N(E), 1/МэВ          N(E), 1/МэВ          N(E), 1/МэВ')");
    } else {
        log.line(names);
        log.line("    E(МэВ)     N(E), 1/МэВ    N(E), 1/МэВ    N(E), 1/МэВ    N(E), 1/МэВ");
    }
    auto each = [&](auto value) {
        Rows row;
        for (int NP = 0; NP < 4; ++NP)
            for (int depth = 0; depth < scores.task.LZ; ++depth) row.add(value(Depth(depth), NP));
        return row.cells;
    };
    for (int j = 0; j < scores.E_SPK.count(); ++j) {
        std::vector<double> cells = each([&](Depth depth, int NP) { return scores.spectrum(depth, NP, j).value; });
        cells.insert(cells.begin(), scores.E_SPK.from(j));
        two ? log.write("(1P,E10.4,4(2X,1P,E9.3,1X,1P,E9.3))", cells) : log.write("(5(E12.4,3X))", cells);
    }
    two ? log.write("(1P,E10.4)", scores.E_SPK.last()) : log.write("(E12.4)", scores.E_SPK.last());
    integralsTitle(log);
    if (two)
        log.write("(16X,'Ф о т о н ы',8X,'Э л е к т р о н ы    П о з и т р о н ы      П р о т о н ы')");
    else
        log.line(names);
    std::vector<double> sums = each([&](Depth depth, int NP) { return integral(scores, depth, NP); });
    two ? log.write("(12X,4(1P,E9.3,1X,1P,E9.3,2X))", sums) : log.write("(15X,4(E12.4,3X))", sums);
}

} // namespace

void reportAlbedo(const AlbedoScores &scores, Log &log) {
    const AlbedoTask &task = scores.task;
    across(log, '=', 76);
    reportSource(task, log);
    reportBarrier(task, log);
    reportMeanEnergies(scores, log);
    across(log, '-', 76);
    log.line("Поглощенная энергия в воздухе от 1 первичной частицы");
    log.line("  перед барьером (МэВ/см) =", scores.D0_MEAN());
    across(log, '=', 76);
    log.line("             Число рассчитанных историй = ", scores.NIST);
    across(log, '=', 76);
    log.line("          И Н Т Е Г Р А Л Ь Н Ы Е    Х А Р А К Т Е Р И С Т И К И");
    across(log, '-', 76);
    log.line("                             А л ь б е д о");
    log.line("                           -----------------");
    const int NP0 = task.source.NP0;
    reportKind(scores, NP0, log);
    for (int next = 1; next < 4; ++next) {
        const int NP = (NP0 + next) % 4;
        if (!scores.has(NP)) continue;
        across(log, '-', 78);
        log.line("                        К в а з и а л ь б е д о");
        log.line("                      --------------------------");
        reportKind(scores, NP, log);
    }
    across(log, '=', 78);
    log.line("                             С П Е К Т Р Ы");
    across(log, '-', 78);
    if (task.IN_SPK > 100) {
        spectraWithoutErrors(scores, log);
    } else if (task.LZ == 1) {
        spectraWithErrors(scores, Depth::whole, log);
    } else {
        log.line("** от всего барьера");
        spectraWithErrors(scores, Depth::whole, log);
        across(log, '-', 78);
        log.line("** от второго вещества");
        spectraWithErrors(scores, Depth::second, log);
    }
    across(log, '=', 78);
}
