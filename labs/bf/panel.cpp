#include "labs/bf/panel.h"
#include "labs/bf/state.h"
#include "labs/shared/barrier_dialogs.h"
#include "labs/shared/panels.h"
#include "labs/shared/source_dialogs.h"
#include "labs/shared/substances.h"
#include "platform/files/codepage.h"
#include "shell/texts.h"

static constexpr int label = 121, value = 15, heading = 14;

void headingLabels(const Bf &lab) {
    headingLabels(lab.w.window, {{heading, 5, 0, "ФАКТОРЫ  НАКОПЛЕНИЯ"},
                                 {heading, 55, 1, "ФОТОНОВ"},
                                 {15, 5, 2, "ИСТОРИЙ:"},
                                 {label, 250, 0, "ИСТОЧНИК:"},
                                 {label, 250, 1, "БАРЬЕР:"}});
}

namespace {

std::string sum(double first, double second) { return "(" + fieldText(first, 6) + "+" + fieldText(second, 6) + ")  "; }

} // namespace

void FN_WRT(const Bf &lab, Parameter parameter) {
    ui::Batch together;
    const BfTask &task = lab.task;
    const BeamSource &source = task.source;
    const auto &[first, second] = task.substances;
    const LabWindow &window = lab.w.window;
    const bool one = task.LZ == 1;
    auto line = [&](int from, int to, int row, int lower = 0) {
        return PanelLine(window, {label, value}, from, to, row, lower);
    };
    ui::setFont(font::heading);
    switch (parameter) {
    case Parameter::source: writeEnergy(line(350, 678, 0)(value, spectrumName(source.num_ist_e) + "  "), source); break;
    case Parameter::angles: writeAngles(line(679, 1000, 0), source, "угол коллимат.(град) = "); break;
    case Parameter::barrier: line(325, 434, 1)(value, barrierTypeName(task.LZ)); break;
    case Parameter::substances:
        line(445, one ? 529 : 671,
             1)(value, one ? trimmed(substanceName(first.NV))
                           : "1) " + trimmed(substanceName(first.NV)) + " + 2) " + trimmed(substanceName(second.NV)));
        break;
    case Parameter::freePath: {
        const char *energy = source.num_ist_e == BeamSource::mono       ? "ДСП(Eo), см = "
                             : source.num_ist_e == BeamSource::xrayTube ? "ДСП(Umax),см = "
                                                                        : "ДСП(Emax),см = ";
        if (one)
            line(530, 719, 1)(energy, first.L0PH);
        else
            line(672, 1040, 1)(std::string("1)") + energy, first.L0PH)(std::string("2)") + energy, second.L0PH);
        break;
    }
    case Parameter::thickness:
        if (one)
            line(720, 1010, 1)("Zmax,см = ", first.DZ)("Zmax,ДСП = ", first.DSP);
        else
            line(250, 845, 2)("Zmax,см = ", task.thickness())(value, sum(first.DZ, second.DZ))(
                "Zmax,ДСП = ", task.DSP_SUM())(value, sum(first.DSP, second.DSP));
        break;
    case Parameter::layers:
        if (one)
            line(250, 334, 2)("СЛОЕВ: ", first.NSL);
        else
            line(850, 1010, 2)("СЛОЕВ: ", task.NSL())(value, sum(first.NSL, second.NSL));
        break;
    case Parameter::Rmax: line(one ? 335 : 250, one ? 490 : 405, one ? 2 : 3)("Rmax, см = ", task.Rmax); break;
    case Parameter::Rdet:
        line(one ? 500 : 410, one ? 730 : 640, one ? 2 : 3)("ДЕТЕКТОР: Rdet, см = ", task.Rdet);
        break;
    case Parameter::accuracy: line(150, 300, 4, 5)(15, "ТОЧНОСТЬ, % = ")(label, fixedText(task.TOCHN, 1)); break;
    case Parameter::progress: {
        const BfResult &now = lab.results[lab.running];
        line(165, 300, 6)(15, "СЛОЙ: ")(value, std::to_string(lab.running + 1));
        if (!one) line(165, 300, 7)(heading, now.depth.substance == 0 ? "1-е вещество" : "2-е вещество");
        line(165, 300, 8)("ДСП: ", now.depth.DSP);
        line(165, 300, 9)("см: ", now.depth.Z);
        break;
    }
    }
    ui::setFont(font::text);
}

void FN_WNIST(const Bf &lab, long long NIST) {
    ui::Batch together;
    ui::setFont(font::text);
    PanelLine(lab.w.window, {label, value}, 110, 220, 2)(heading, std::to_string(NIST));
}
