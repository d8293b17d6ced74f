// The life of the BF lab: its questions, a calculation for each thickness or one for the whole medium, its report.
#include "labs/bf/dialogs.h"
#include "labs/bf/histories.h"
#include "labs/bf/menu.h"
#include "labs/bf/panel.h"
#include "labs/bf/report.h"
#include "labs/bf/results.h"
#include "labs/bf/state.h"
#include "labs/bf/view.h"
#include "labs/shared/panels.h"
#include "labs/shared/shown_histories.h"
#include "labs/shared/source_dialogs.h"
#include "platform/program.h"
#include "platform/text.h"
#include "platform/window.h"
#include "shell/texts.h"

static const KNOP_FRAME coloursBox{10, 65, 140, 117, 3, 29, 22, 45, 7}, energyBox{10, 130, 140, 207, 3, 27, 22, 45, 7};

/// For the user to see something; a Stop ends it.
static void rest(const Bf &lab, int ms) {
    for (; ms > 0 && !lab.stopped(); ms -= 50) ui::sleepMs(50);
}

// ---- what the user is asked
static void loadConstants(Bf &lab) {
    const BeamSource &source = lab.task.source;
    askToWait(lab.w.window, 14);
    lab.cutoffs = DN_CONST(lab.constants, source.E0, std::filesystem::current_path(), lab.w.log);
    double &EEL = lab.cutoffs.EEL; // slower electrons hardly radiate
    EEL = std::max(0.1, EEL);
    if (source.num_ist_e == BeamSource::mono && source.E0 > 10) EEL = source.E0 > 30 ? 0.3 : 0.2;
    lab.w.log.line("[FN_Str] DN_CONST) EEL=", EEL);
    MESSAGE(lab.w.window, 14, " ");
    requireEnergy(source.E0, lab.cutoffs.EGL, lab.constants.matter->EMAX);
}

static void openWindow(Bf &lab) {
    Workstation &w = lab.w;
    SET_WIND(w.window,
             {.routine = "FN_SET_WIND",
              .title = " Расчет факторов накопления фотонов методом Монте-Карло",
              .background = 181},
             w.log);
    SET_FONT(w.log);
    headingLabels(lab);
    layOut(lab);
    ui::setFont(font::heading);
    colourLegend(coloursBox, lab.colours);
}

static void askSource(Bf &lab) {
    BeamSource &source = lab.task.source;
    Log &log = lab.w.log;
    FN_WRT(lab, Parameter::source);
    CHOO_FN_IST(source, spectrumBF, lab.w.paths.fn_path, log), FN_WRT(lab, Parameter::source);
    if (source.num_ist_e != BeamSource::mono) DLGFNNSWRUN(source);
    loadConstants(lab);
    ui::setFont(font::heading);
    energyLegend(energyBox);
    energyLegendValues(energyBox, lab.cutoffs.EEL, lab.cutoffs.EGL, lab.cutoffs.EPL);
    FN_WRT(lab, Parameter::angles);
    CHOO_ANGL(source, log), FN_WRT(lab, Parameter::angles);
}

static void askSubstances(Bf &lab) {
    BfTask &task = lab.task;
    const Matter &matter = *lab.constants.matter;
    Log &log = lab.w.log;
    FN_WRT(lab, Parameter::barrier);
    CHOO_FN_TIPB(task, log), FN_WRT(lab, Parameter::barrier), FN_WRT(lab, Parameter::substances);
    CHOO_FN_SUBST(task, log), FN_WRT(lab, Parameter::substances);
    presetSubstances(task, matter);
    for (std::size_t s = 0; s < std::size_t(task.LZ); ++s) {
        const BfSubstance &substance = task.substances[s];
        log.line(s == 0 ? "[FN_Str]SBG(1)->E,NV,ST,STR1,L0PH1:" : "[FN_Str]SBG(2)-> E,NV,ST,STR2,L0PH2:",
                 task.source.E0, substance.NV, substance.STR / matter[substance.NV].RO, substance.STR, substance.L0PH);
    }
    FN_WRT(lab, Parameter::freePath);
}

static void askGeometry(Bf &lab) {
    BfTask &task = lab.task;
    Log &log = lab.w.log;
    auto show = [&](Parameter parameter) { FN_WRT(lab, parameter); };
    const int row = 4 * lab.w.window.ngyt;
    ui::setFont(font::heading);
    COLTEXTG(15, 450, row, "ГЕОМЕТРИЯ РАСЧЕТА:");
    CHOO_FN_GEOM(task, log);
    const bool barrier = task.NTGEOM == BfTask::barrier;
    ui::setFont(font::heading);
    COLTEXTG(14, 650, row, barrier ? "БАРЬЕРНАЯ" : "ПОЛУБЕСКОНЕЧНАЯ");
    show(Parameter::thickness);
    CHOO_FN_ZMAX(task, log), show(Parameter::thickness), show(Parameter::layers);
    CHOO_FN_NSL(task, log), show(Parameter::layers);
    task.Rmax = wideRadius(task), show(Parameter::Rmax);
    if (barrier) CHOO_FN_RMAX(task, log), show(Parameter::Rmax);
    task.Rdet = task.Rmax, task.KDET = 0, show(Parameter::Rdet);
    if (barrier) CHOO_FN_RDET(task, log), show(Parameter::Rdet);
    show(Parameter::accuracy);
    CHOO_FN_TOCHN(task, log), show(Parameter::accuracy);
}

/// The thicknesses of the barrier, or the planes of the medium, one after another.
static void findDepths(Bf &lab) {
    Log &log = lab.w.log;
    std::vector<double> ZRI, ZRI_DSP;
    for (const BfDepth &depth : depthsOf(lab.task)) {
        lab.results.push_back({.depth = depth});
        ZRI.push_back(depth.Z), ZRI_DSP.push_back(depth.DSP);
    }
    if (lab.task.NTGEOM == BfTask::barrier) return;
    log.line("[FN_Str] NZRI =", ZRI.size());
    log.line(" ZRI (см):", ZRI);
    log.line(" ZRI(ДСП):", ZRI_DSP);
}

// ---- buttons. They serve the window after the run, too.
static void addButtons(const std::shared_ptr<Bf> &shared) {
    Bf &lab = *shared;
    lab.buttons.add({100, 565, 110, 18, 7, 9, 12}, "Текст", [&lab] {
        lab.picture = !lab.picture;
        lab.buttons.flash(0, lab.picture ? "Рисунок" : "Текст", 150);
        FN_GEOMR(lab);
    });
    if (lab.task.NTGEOM == BfTask::barrier)
        lab.buttons.add({95, 600, 120, 18, 16, 9, 12}, "След-й слой", [&lab] {
            if (!lab.w.run.runs(bfMember)) return;
            lab.buttons.flash(1, "След-й слой", 150);
            lab.nextLayer = true;
        });
    ButtonStrip::listen({shared, &lab.buttons});
}

// ---- the calculation
/// A calculation of its own: one thickness of a barrier, or all planes of the medium. False when the run ends with it.
static bool calculate(Bf &lab, std::span<BfResult> depths, Transport &t) {
    const LabWindow &window = lab.w.window;
    const bool barrier = lab.task.NTGEOM == BfTask::barrier;
    lab.running = std::size_t(depths.data() - lab.results.data());
    if (barrier) {
        FN_WRT(lab, Parameter::progress);
        drawBarrier(lab, depths[0].depth, Detector::unscattered);
        rest(lab, 500);
    }
    if (!findUnscattered(lab, depths)) return false;
    lab.KSL = lab.running + depths.size();
    if (barrier) drawBarrier(lab, depths[0].depth, Detector::scattered);
    lab.buttons.perform();
    lab.nextLayer = false; // pressed for a thickness that was over

    FN_ORV(lab, depths, t);
    if (t.NIST == 0) lab.KSL = lab.running; // stopped before there was anything to know
    lab.running = lab.KSL;
    FN_GEOMR(lab);
    MESSAGE(window, 14, " ");
    return !lab.trouble && !lab.stopped();
}

static void FN_STR(Workstation &w) {
    auto shared = std::make_shared<Bf>(w); // the window keeps it after the run
    Bf &lab = *shared;
    struct End { // however the run ends, nobody is asked any longer
        Bf &lab;
        ~End() { lab.question.close(); }
    } end{lab};
    openWindow(lab);
    askSource(lab), askSubstances(lab), askGeometry(lab);
    findDepths(lab);
    drawGeometry(lab);
    FN_GEOMR(lab);
    addButtons(shared);

    Transport t(*lab.constants.matter, w.random, w.log);
    lab.cutoffs.applyTo(t);
    std::span<BfResult> all = lab.results;
    if (lab.task.NTGEOM == BfTask::semiInfinite)
        calculate(lab, all, t);
    else
        for (std::size_t k = 0; k < all.size() && calculate(lab, all.subspan(k, 1), t); ++k) rest(lab, 500);
    if (lab.KSL > 0) {
        reportFactors(lab.task, lab.shown(), lab.NIST, w.log);
        w.run.askForRoom();
        tellResults(w.window, 14, "Расчет закончен!  Результаты в конце файла ...\\BF\\fn_res.txt", w.log,
                    lostEnergy(t));
    }
    if (lab.trouble) throw *lab.trouble;
}

void FN_START(Workstation &w) { w.run.start(bfMember, FN_STR); }
