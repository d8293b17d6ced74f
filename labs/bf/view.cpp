#include "labs/bf/view.h"
#include "labs/bf/state.h"
#include "labs/shared/number_fields.h"
#include "platform/files/log.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <algorithm>

static constexpr int paper = 135, substances[] = {60, 19}, planes = 10, ink = 1;
static constexpr const char *letters = "t'Arial Cyr'h16w8";

void layOut(Bf &lab) {
    TrackPane &pane = lab.pane;
    pane.frames.outer = {10, 225, 290, 530}; // nxmio, nymao, nxmao, nymio
    pane.frames.inner = {28, 243, 272, 512}; // nxmir, nymar, nxmar, nymir
    pane.frames.projection = {31, 246, 271, 509};
    pane.frames.background = paper;
    LabWindow &window = lab.w.window;
    int width = window.nxp + 1, height = window.nyp + 1;
    lab.panel = {310, 100, width - 30, height - 70}; // nxmi_or, nyma_or, nxma_or, nymi_or
    window.MSG_BOX = {50, height - 50, 900, 20};

    Log &log = lab.w.log;
    const Corners &outer = pane.frames.outer, &inner = pane.frames.inner, &panel = lab.panel;
    log.line("FN_ERS) Параметры графического окна барьера:");
    log.line(" nxmio,nxmao:", outer.x1, outer.x2);
    log.line(" nymio,nymao:", outer.y2, outer.y1);
    log.line(" nxmir,nxmar:", inner.x1, inner.x2);
    log.line(" nymir,nymar:", inner.y2, inner.y1);
    log.line("FN_ERS) Параметры окна результатов:");
    log.line(" nxmi_or,nxma_or:", panel.x1, panel.x2);
    log.line(" nyma_or,nymi_or:", panel.y1, panel.y2);
}

/// Z from 0 to the end of the picture, and as many centimetres a pixel upwards.
static void scale(Bf &lab) {
    TrackPane &pane = lab.pane;
    const Corners &box = pane.frames.projection;
    bool barrier = lab.task.NTGEOM == BfTask::barrier;
    const BfDepth &last = lab.results.back().depth;
    pane.NGEOM = 2, pane.cos_psi = 0, pane.sin_psi = 1, pane.cos_fi = 1, pane.sin_fi = 0;
    pane.xmitr = 0, pane.xmatr = zonesTo(lab.task, last).length() * (barrier ? 1.12 : 1.02);
    pane.dx_tr = pane.dy_tr = pane.xmatr / (box.x2 - box.x1);
    pane.ymatr = 0.5 * pane.dy_tr * (box.y2 - box.y1), pane.ymitr = -pane.ymatr;
    lab.w.log.line("FN_GEOMB) Окно барьера dy/dx=", pane.ymatr / pane.xmatr);
    lab.w.log.line("FN_GEOMB) xmatr,ymatr:", pane.xmatr, pane.ymatr);
}

static void writeDepth(const Bf &lab, double Z) {
    const Corners &inner = lab.pane.frames.inner;
    ui::setFont(letters);
    ui::setColour(paper);
    ui::rectangle(true, inner.x1 + 30, inner.y2 + 1, inner.x2, inner.y2 + 17);
    COLTEXTG(ink, inner.x1 + 35, inner.y2 + 1, "Z(см) = " + fieldText(Z, 9));
}

/// The matter up to a depth, over the full height.
static void matter(const Bf &lab, double end) {
    const TrackPane &pane = lab.pane;
    ZRN2_XYZ_ER(pane.frames, 1);
    TrackPane::Viewport inside(pane);
    double DZ1 = lab.task.LZ == 1 ? end : std::min(end, lab.task.substances[0].DZ);
    ui::setColour(substances[0]);
    ui::rectangleW(true, 0, pane.ymitr, DZ1, pane.ymatr);
    if (end <= DZ1) return;
    ui::setColour(substances[1]);
    ui::rectangleW(true, DZ1, pane.ymitr, end, pane.ymatr);
}

void drawGeometry(Bf &lab) {
    ui::Batch together;
    scale(lab);
    const TrackPane &pane = lab.pane;
    const Corners &outer = pane.frames.outer, &inner = pane.frames.inner;
    const bool barrier = lab.task.NTGEOM == BfTask::barrier;
    const int middle = (inner.y1 + inner.y2) / 2;
    KNOP({.x1 = outer.x1,
          .y1 = outer.y1,
          .x2 = outer.x2,
          .y2 = outer.y2,
          .width = 4,
          .face = paper,
          .light = 15,
          .dark = 37,
          .corner = 35});
    ui::setColour(8);
    ui::rectangle(false, inner.x1, inner.y1, inner.x2, inner.y2);
    ui::setFont(letters);
    COLTEXTG(ink, inner.x1 - 8, inner.y1 - 15, "Y");
    COLTEXTG(ink, inner.x1 + 35, inner.y1 - 18, "Ymax(см) = " + fieldText(pane.ymatr, 9));
    COLTEXTG(ink, inner.x2 + 5, middle - 8, "Z");
    ui::setFont(font::heading);
    COLTEXTG(4, inner.x1 - 13, middle - 28, "S");
    ui::setColour(50);
    ui::rectangle(true, inner.x1 - 15, middle - 10, inner.x1 - 2, middle + 10);
    ui::setColour(12);
    ui::rectangle(true, inner.x1 - 18, middle - 3, inner.x1 + 3, middle + 3);
    if (barrier) {
        bool pencil = lab.task.source.num_angl == BeamSource::pencil;
        COLTEXTG(15, outer.x1, outer.y2 + 8,
                 std::string("D- Детектор. ") + (pencil ? "Любой для фотонов." : "Спектрометрический."));
        ui::setFont(font::text);
        return;
    }
    writeDepth(lab, lab.results.back().depth.Z);
    matter(lab, zonesTo(lab.task, lab.results.back().depth).length());
    TrackPane::Viewport inside(pane);
    ui::setColour(planes);
    for (const BfResult &result : lab.results) {
        ui::moveToW(result.depth.Z, pane.ymitr);
        ui::lineToW(result.depth.Z, pane.ymatr);
    }
    ui::setFont(font::text);
}

void drawBarrier(Bf &lab, const BfDepth &depth, Detector detector) {
    ui::Batch together;
    const TrackPane &pane = lab.pane;
    const BfTask &task = lab.task;
    writeDepth(lab, depth.Z);
    matter(lab, depth.Z);

    const double pixel = pane.dx_tr, near = depth.Z + 3 * pixel, far = depth.Z + 20 * pixel;
    auto body = [&](int colour, double half) {
        ui::setColour(colour);
        ui::rectangleW(true, near, -half, far, half);
    };
    bool small = detector == Detector::unscattered && task.source.num_angl == BeamSource::pencil;
    double share = task.Rdet / task.Rmax;
    double half = small ? 30 * pixel : share > 0.99 ? pane.ymatr : share * pane.ymatr - 10 * pixel;
    {
        TrackPane::Viewport inside(pane);
        if (small) {
            body(50, half), body(planes, 24 * pixel), body(12, 3 * pixel);
        } else {
            body(share > 0.99 ? planes : 50, std::max(half, 3 * pixel));
        }
    }
    const Corners &box = pane.frames.projection;
    ui::setFont(font::heading);
    COLTEXTG(ink, box.x1 + int(near / pixel) + 4, (box.y1 + box.y2) / 2 - 20, "D");
    ui::setFont(font::text);
}
