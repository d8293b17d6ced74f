#include "labs/shared/panels.h"
#include "platform/files/codepage.h"

void headingLabels(const LabWindow &window, std::initializer_list<HeadingLabel> labels) {
    ui::Batch together;
    ui::setFont(font::heading);
    for (const HeadingLabel &l : labels) COLTEXTG(l.colour, l.x, l.row * window.ngyt, l.text);
}

void writeEnergy(PanelLine &line, const BeamSource &source) {
    const bool tube = source.num_ist_e == BeamSource::xrayTube;
    line(source.num_ist_e == BeamSource::mono ? "Eo (МэВ) = "
         : tube                               ? "Umax (кВ) = "
                                              : "Emax(МэВ) = ",
         source.E0 * (tube ? 1000 : 1));
}

void writeAngles(PanelLine &&line, const BeamSource &source, const char *collimator) {
    line(line.colours.value, trimmed(source.tip_angl) + "  ");
    if (source.num_angl == BeamSource::pencil)
        line(line.colours.label, "θ")(" (гр) = ", source.UGLTET_IST);
    else
        line(collimator, source.UGL_KOLL);
}

void askToWait(const LabWindow &window, int colour) {
    MESSAG_1(window, colour, 300, window.MSG_BOX.y, "Вводятся необходимые для расчета данные. Wait!");
}

void tellResults(LabWindow window, int colour, const std::string &text, const Log &log, const std::string &wrong) {
    window.MSG_BOX.y += 22;
    const bool well = log.sound() && wrong.empty();
    MESSAGE(window, well ? colour : 12, wrong + (log.sound() ? text : "Результаты НЕ записаны!"));
}

void clearPaper(const Corners &panel) {
    KNOP({.x1 = panel.x1,
          .y1 = panel.y1,
          .x2 = panel.x2,
          .y2 = panel.y2,
          .width = 4,
          .face = 15,
          .light = 72,
          .dark = 70,
          .corner = 30});
}
