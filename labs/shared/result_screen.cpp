#include "labs/shared/result_screen.h"
#include "physics/transport.h"
#include "scoring/task_file.h"
#include "shell/entry.h"
#include "shell/workstation.h"

static constexpr int slowly = 150; // ms that a press is seen

static constexpr const char *particles[] = {"PHOTONS", "ELECTRONS", "POSITRONS", "PROTONS"};

ResultScreen::ResultScreen(Workstation &w, const Member &lab, std::filesystem::path folder, ZonesView &view,
                           RunWords &run, const Transport &t)
    : buttons(w.run, lab)
    , tracks(buttons, run, t)
    , view(view)
    , w(w)
    , lab(lab)
    , folder(std::move(folder)) {}

bool ResultScreen::running() const { return w.run.runs(lab); }

std::size_t ResultScreen::add(const std::string &label, std::function<void()> action, const ButtonLook &look) {
    constexpr int top = 290, apart = 35, wide = 10, closer = 30; // pixels; rows behind the first `wide` stand closer
    if (look.x == ButtonLook().x) ++row;
    const int y = top + apart * std::min(row, wide) + closer * std::max(0, row - wide);
    buttons.add({look.x, y, look.width, 20, look.face, look.label1, look.label2}, label, std::move(action));
    return buttons.size() - 1;
}

void ResultScreen::addView() {
    add("FIGURE", [this, n = buttons.size()] {
        static constexpr const char *captions[] = {"FIGURE", "DATA"};
        graphs = buttons.cycle(n, graphs, captions) == 1;
        graphs ? drawGraph() : view.redraw();
    });
}

void ResultScreen::colour(Curve &distribution) const {
    const bool decades = scaleX == Scale::logarithmic && scaleY == Scale::logarithmic;
    if (!decades) distribution.colour = 130, distribution.errorColour = 13;
}

// ---- which result is shown
void ResultScreen::addChoice(std::function<std::string()> label, std::function<void(std::size_t)> action) {
    const std::size_t button = buttons.size();
    add(label(), [this, button, action = std::move(action)] {
        if (!choosing()) return;
        action(button);
        chosen();
    });
    choices.emplace_back(button, std::move(label));
}

void ResultScreen::chosen() {
    constexpr int quickly = 50;
    int &type = chosenType[differential];
    for (std::size_t k = 0; k < types().size() && !offersType(type); ++k) type = (type + 1) % int(types().size());
    // Another graph along the depth keeps the particle.
    for (int k = 0; differential && k < 4 && !offersParticle(NP); ++k) NP = (NP + 1) % 4;
    for (auto &[button, label] : choices)
        if (buttons.label(button) != label()) buttons.flash(button, label(), quickly);
    refresh();
}

void ResultScreen::addKind() {
    add("INTEGER", [this, n = buttons.size()] {
        static constexpr const char *captions[] = {"INTEGER", "DIFFERENTIAL"};
        if (!graphs || slots() == 0) return;
        differential = buttons.cycle(n, differential, captions) == 1;
        chosen();
    });
}

void ResultScreen::addType() {
    auto label = [this] { return types()[std::size_t(typeShown())]; };
    addChoice(label, [this](std::size_t button) {
        int &type = chosenType[differential];
        type = buttons.cycle(button, type, types(), [this](int next) { return offersType(next); });
    });
}

void ResultScreen::addParticle() {
    addChoice([this] { return particles[NP]; },
              [this](std::size_t button) {
                  NP = buttons.cycle(button, NP, particles, [this](int next) { return offersParticle(next); });
              });
}

void ResultScreen::addSlot() {
    addChoice([this] { return slotCaption(); },
              [this](std::size_t button) {
                  if (!differential) return;
                  nextSlot();
                  buttons.flash(button, slotCaption());
              });
}

// ---- how it is shown
void ResultScreen::addAuto() {
    add("MANUAL", [this, n = buttons.size()] {
        static constexpr const char *captions[] = {"MANUAL", "AUTO"};
        if (running()) automatic = buttons.cycle(n, automatic, captions) == 1;
    });
}

void ResultScreen::addScales() {
    static constexpr const char *captionsY[] = {"Y: Linear", "Y:Log(b10)"}, *captionsX[] = {"X: Linear", "X:Log(b10)"};
    auto button = [this](Scale &scale, std::span<const char *const> captions) {
        add(captions[0], [this, n = buttons.size(), &scale, captions] {
            if (!scaling(scale)) return;
            scale = Scale(buttons.cycle(n, int(scale), captions));
            refresh();
        });
    };
    button(scaleY, captionsY);
    button(scaleX, captionsX);
}

void ResultScreen::addTracks() {
    tracks.number = add(TracksButton::label, [this] {
        if (running()) tracks.press();
    });
}

void ResultScreen::addProjection() {
    static constexpr const char *captions[] = {"GEOM: XY", "GEOM: ZY", "GEOM: XYZ", "GEOM: ZXY"};
    add(captions[view.pane.NGEOM - 1], [this, n = buttons.size()] {
        if (graphs) return;
        view.ZRN2_XYZ(false);
        buttons.flash(n, captions[view.pane.NGEOM - 1], slowly);
    });
}

void ResultScreen::addImage(const ButtonLook &look) {
    auto save = [this, n = buttons.size()] {
        buttons.flash(n, "Image", slowly);
        const Corners &outer = view.pane.frames.outer;
        NAMEF(w.window, folder, outer.x1 + 1, outer.y1 + 1, outer.x2, outer.y2 - 1);
    };
    add("Image", save, look);
}
