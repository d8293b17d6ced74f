#include "labs/demo/report.h"
#include "platform/files/log.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/buttons.h"
#include "shell/texts.h"

using Result = DemoScores::Result;
static constexpr int paper = 157;

void resultPanel(const LabWindow &window) {
    ui::Batch together;
    ui::setColourRgb(window.BK_RGB);
    ui::rectangle(true, 7, 242, 208, 503);
    KNOP({.x1 = 10, .y1 = 245, .x2 = 180, .y2 = 490, .width = 3, .face = paper, .light = 15, .dark = 8, .corner = 15});
    ui::setFont(font::closer);
    COLTEXTG(9, 25, 245, "   Tn(Zmax) =");
    COLTEXTG(9, 25, 285, "   Te(Zmax) =");
    COLTEXTG(9, 30, 325, "    An =");
    COLTEXTG(9, 30, 365, "    Ae =");
    COLTEXTG(9, 15, 405, " D(Zmax)[аГр] =");
    COLTEXTG(9, 10, 445, "  D(Z<0)[аГр] =");
}

/// A result with its error, 5 characters each, with as many decimals as fit.
static std::string withError(Result r) {
    std::string text;
    for (Format format : {Format("(F5.4,' +- ',F5.4)"), Format("(F5.3,' +- ',F5.3)"), Format("(F5.2,' +- ',F5.2)"),
                          Format("(F5.1,' +- ',F5.1)")}) {
        text = formatted(format, r.value, r.error);
        if (text.find('*') == text.npos) break;
    }
    return text;
}

void DEMO_OK_RES(const DemoHistories &run, std::int64_t NIST) {
    const DemoScores &scores = run.scores;
    int NP0 = run.task.source.NP0;
    double E0 = run.task.source.E0;
    auto share = [&](Result energy) { return energy / E0; };
    auto dose = [&](Result r) { return formatted("(E7.2,' +- ',E7.2)", r.value, r.error); };
    struct {
        int x;
        std::string text;
    } const rows[] = {{25, withError(scores.number(NP0, DemoScores::back, NIST))},
                      {25, withError(share(scores.energy(NP0, DemoScores::back, NIST)))},
                      {25, withError(scores.number(NP0, DemoScores::front, NIST))},
                      {25, withError(share(scores.energy(NP0, DemoScores::front, NIST)))},
                      {15, dose(scores.dose(DemoScores::back, NIST))},
                      {15, dose(scores.dose(DemoScores::front, NIST))}};
    ui::Batch together;
    ui::setFont(font::closer);
    int y = 265;
    for (auto &row : rows) {
        ui::setColour(paper);
        ui::rectangle(true, 10, y, 180, y + 20);
        COLTEXTG(4, row.x, y, row.text);
        y += 40;
    }
}

static void particles(const DemoHistories &run, std::int64_t NIST, Log &log, int NP, const char *title) {
    const DemoScores &scores = run.scores;
    log.line(" ");
    log.line(title);
    log.line("  N(z)        E(z),МэВ        N(0)       E(0),МэВ");
    log.write("(4(E10.4,4X))", scores.number(NP, DemoScores::back, NIST).value,
              scores.energy(NP, DemoScores::back, NIST).value, scores.number(NP, DemoScores::front, NIST).value,
              scores.energy(NP, DemoScores::front, NIST).value);
}

static void DEMO_REZ_TXT(const DemoHistories &run, std::int64_t NIST, Log &log) {
    static constexpr const char *primaries[] = {" Первичная частица - ФОТОН", " Первичная частица - ЭЛЕКТРОН",
                                                " Первичная частица - ПОЗИТРОН", " Первичная частица - ПРОТОН"};
    static constexpr const char *substances[] = {
        "воздух",  "вода",     "бетон",   "полиэтилен", "стекло",  "NaI",    "CsI",    "дерево", "кость",
        "вакуум",  "бериллий", "углерод", "алюминий",   "кремний", "титан",  "железо", "медь",   "молибден",
        "серебро", "олово",    "лантан",  "вольфрам",   "золото",  "свинец", "уран"};
    const BeamSource &source = run.task.source;
    const std::string rule(45, '=');
    int NB = run.task.num_sbs();
    log.line("             Р Е З У Л Ь Т А Т Ы :");
    log.line(rule);
    log.line("       Число историй =", NIST);
    log.line(primaries[source.NP0]);
    log.line(" Начальная энергия (МэВ) =", source.E0);
    log.line(" Вещество " + std::to_string(NB) + " -  " + substances[NB - 1]);
    if (source.num_angl == BeamSource::pencil) {
        log.line(" Угловое распределение - мононаправленный");
    } else {
        log.line(" Угловое распределение - изотропный");
        log.line(" Угол коллиматора =", float(source.UGL_KOLL));
    }
    particles(run, NIST, log, Particle::electron, "           Э  л  е  к  т  р  о  н  ы");
    particles(run, NIST, log, Particle::photon, "              Ф  о  т  о  н  ы");
    particles(run, NIST, log, Particle::positron, "           П  о  з  и  т  р  о  н  ы");
    particles(run, NIST, log, Particle::proton, "             П  р  о  т  о  н  ы");
    log.line(" ");
    log.line(" Доза от фотонов за барьером на оси пучка  (аГр)");
    log.line(float(run.scores.dose(DemoScores::back, NIST).value));
    log.line(" ");
    log.line(" Доза от отраженных фотонов на оси пучка  (аГр)");
    log.line(float(run.scores.dose(DemoScores::front, NIST).value));
    log.line(rule);
}

void reportRun(const DemoHistories &run, const Transport &t) {
    Log &log = t.log;
    log.line("========= ВЫХОД ==========");
    log.line(" ЧИСЛО ИСТОРИЙ = ", t.NIST);
    log.line(" ЧИСЛО СБОЕВ KSBOJ=", t.KSBOJ);
    log.line(" Потер. эн-я при сбоях PESB(MeV):", t.PESB);
    log.line(" Энергия за бок-ю пов-ть PER(MeV):", run.PER);
    if (t.NIST > 5) DEMO_REZ_TXT(run, t.NIST, log);
    dumpStore(log, "  Основной накопитель:", t.stores.SN, 5);
    dumpStore(log, "  Дополнительный накопитель:", t.stores.SD, 5);
    log.line("==========================");
}
