#include "labs/demo/panel.h"
#include "labs/demo/state.h"
#include "labs/shared/number_fields.h"
#include "labs/shared/panels.h"
#include "labs/shared/source_dialogs.h"
#include "labs/shared/substances.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"

static constexpr int label = 15, value = 154; // palette entries

void headingLabels(const Demo &lab) {
    headingLabels(lab.w.window, {{14, 5, 0, "ДЕМОНСТРАЦИЯ"},
                                 {label, 5, 1, "ИСТОРИЙ:"},
                                 {label, 200, 0, "ВЕЩЕСТВО:"},
                                 {label, 420, 0, "ИСТОЧНИК:"},
                                 {label, 620, 0, "ЭНЕРГИЯ (МэВ) ="},
                                 {label, 200, 1, "УГЛОВОЕ  РАСПРЕДЕЛЕНИЕ:"},
                                 {label, 200, 2, "Электр. поле (кВ/см):"},
                                 {label, 610, 2, "Магн. поле (Тл):"}});
}

static void angles(const BeamSource &source, int h) {
    COLTEXTG(value, 451, h, source.tip_angl);
    if (source.num_angl == BeamSource::pencil) {
        ui::setFont("t'Symbol'h20w12");
        COLTEXTG(label, 630, h - 2, "q");
        COLTEXTG(label, 750, h - 2, "j");
        ui::setFont(font::heading);
        COLTEXTG(value, 645, h, "(гр) =");
        COLTEXTG(value, 690, h, formatted("(F6.2)", source.UGLTET_IST));
        COLTEXTG(value, 765, h, "(гр) =");
        COLTEXTG(value, 810, h, formatted("(F6.2)", source.UGLFI_IST));
    } else {
        COLTEXTG(value, 600, h, "угол коллиматора (град) =");
        COLTEXTG(value, 790, h, formatted("(F6.2)", source.UGL_KOLL));
    }
}

/// Of a field, each in six columns. Where one needs more, blanks make room for it: other texts stand behind.
static std::string components(const std::array<const char *, 3> &names, const std::array<double, 3> &field, double unit,
                              int decimals) {
    std::string text;
    for (std::size_t i = 0; i < 3; ++i) {
        const std::string number = fixedText(field[i] * unit, decimals);
        text += names[i] + std::string(6 - std::min<std::size_t>(number.size(), 6), ' ') + number;
    }
    if (text.size() > 39) std::erase(text, ' ');
    return text;
}

void DEMO_WRT(const Demo &lab, Shown item) {
    ui::Batch together;
    const DemoTask &task = lab.task;
    const BeamSource &source = task.source;
    int h = lab.w.window.ngyt;
    auto erase = [&](int x1, int row, int x2) {
        ui::setColourRgb(lab.w.window.BK_RGB);
        ui::rectangle(true, x1, row * h, x2, (row + 1) * h);
    };
    bool fields = item == Shown::electricField || item == Shown::magneticField;
    ui::setFont(fields ? "t'Arial Cyr'h17w6" : "t'Arial Cyr'h17");
    switch (item) {
    case Shown::substance:
        erase(305, 0, 400);
        COLTEXTG(value, 310, 0, substanceName(task.num_sbs()));
        break;
    case Shown::particle:
        erase(520, 0, 615);
        COLTEXTG(value, 525, 0, particleName(source.NP0));
        break;
    case Shown::energy:
        erase(760, 0, 850);
        COLTEXTG(value, 761, 0, formatted("(1P,E8.2)", source.E0));
        break;
    case Shown::angles:
        erase(450, 1, 900);
        angles(source, h);
        break;
    case Shown::way:
        erase(840, 0, 990);
        if (task.num_sbs() == vacuumNB) break;
        COLTEXTG(label, 841, 0, source.NP0 == Particle::photon ? "Lo (см) =" : "Ro (см) =");
        COLTEXTG(value, 910, 0, formatted("(1P,E9.3)", task.PROBEG[std::size_t(source.NP0)]));
        break;
    case Shown::electricField:
        erase(365, 2, 600);
        COLTEXTG(value, 366, 2 * h, components({"Ex = ", " ; Ey = ", " ; Ez = "}, task.field.E, 1000, 2));
        break;
    case Shown::magneticField:
        erase(725, 2, 970);
        COLTEXTG(value, 730, 2 * h, components({"Bx =", " ; By =", " ; Bz= "}, task.field.B, 1, 3));
        break;
    }
}

void DEMO_WRITE_OK(const Demo &lab) {
    ui::Batch together;
    const DemoTask &task = lab.task;
    const Corners &outer = lab.pane.frames.outer;
    bool vacuum = task.num_sbs() == vacuumNB, photons = task.source.NP0 == Particle::photon;
    auto erase = [&](int x1, int y, int x2) {
        ui::setColour(15);
        ui::rectangle(true, outer.x1 + x1, y, outer.x1 + x2, y + 20);
    };
    auto write = [&](int x, int y, const std::string &text) { COLTEXTG(1, outer.x1 + x, y, text); };
    int above = outer.y1 + 5, below = outer.y2 - 25;
    ui::setFont(font::text);
    erase(249, above, 680);
    write(250, above, "Rmax/Zmax =");
    double ratio = task.DR() / task.DZ();
    write(350, above,
          formatted(ratio < 99.99   ? Format("(F6.2)")
                    : ratio < 999.9 ? Format("(F6.1)")
                                    : Format("(F6.0)"),
                    ratio));
    write(480, above, "Rmax (cm) =");
    write(600, above, formatted("(E8.3)", task.DR()));
    erase(249, below, 680);
    if (!vacuum) {
        write(250, below, photons ? "Zmax/Lo =" : "Zmax/Ro =");
        write(350, below, formatted("(F6.3)", task.DZ() / task.PROBEG[std::size_t(task.source.NP0)]));
    }
    write(480, below, "Zmax (cm)=");
    write(590, below, formatted("(E8.3)", task.DZ()));
}
