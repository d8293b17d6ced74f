#include "labs/demo/view.h"
#include "labs/demo/panel.h"
#include "labs/demo/state.h"
#include "labs/shared/projections.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/text.h"
#include "platform/window.h"
#include "shell/texts.h"
#include <cmath>

void layOut(Demo &lab) {
    TrackPane &pane = lab.pane;
    pane.fills = true;
    int W = ui::width, bottom = 60 + int((W - 290) / 1.333);
    pane.frames.outer = {230, 60, W - 60, bottom};      // nxmio, nymao, nxmao, nymio
    pane.frames.inner = {259, 89, W - 89, bottom - 29}; // nxmir, nymar, nxmar, nymir
    pane.n0ox = (W + 170) / 2, pane.n0oy = (bottom + 60) / 2;
    pane.n0ox3 = pane.n0ox - 100, pane.n0oy3 = pane.n0oy - 60;
    lab.w.window.MSG_BOX = {210, bottom + 20, 800, 20};

    Log &log = lab.w.log;
    const Corners &outer = pane.frames.outer, &inner = pane.frames.inner;
    log.line("DEMO_ERS) Параметры графического окна:");
    log.line(" nxmio,nxmao:", outer.x1, outer.x2);
    log.line(" nymio,nymao:", outer.y2, outer.y1);
    log.line(" nxmir,nxmar:", inner.x1, inner.x2);
    log.line(" nymir,nymar:", inner.y2, inner.y1);
    log.line(" n0ox,n0oy:", pane.n0ox, pane.n0oy);
    log.line(" n0ox3,n0oy3:", pane.n0ox3, pane.n0oy3);
    log.line(" a_psi,b_psi:", pane.a_psi, 1 - pane.a_psi);
    log.line(" a_fi,b_fi:", pane.a_fi, 1 - pane.a_fi);
}

void DEMO_XYZ_PODG(Demo &lab) { lab.pane.fit(lab.task.DZ(), lab.task.DR()); }

static void cylinder(const TrackPane &pane, double DZ, double DR) {
    TrackPane::Viewport inside(pane);
    auto front = pane.ring(DR, 0), back = pane.ring(DR, DZ);
    ui::setColour(135);
    ui::polygonW(true, swept(front, pane.image(0, 0, DZ)));
    ui::setColour(140);
    ui::polygonW(false, back);
    ui::setLineStyle(0xFF00);
    ui::polygonW(false, front);
    ui::setLineStyle(0xFFFF);
}

void DEMO_XYZ_UST(const Demo &lab) {
    ui::Batch together;
    const TrackPane &pane = lab.pane;
    ui::setFont(font::text);
    double DZ = lab.task.DZ(), DR = lab.task.DR();
    if (pane.NGEOM == 1) pane.outline(DZ, DR);
    if (pane.NGEOM == 3) cylinder(pane, DZ, DR);
    pane.axes(DZ, DR);
}

void clearTracks(const Demo &lab) {
    ui::Batch together;
    ZRN2_XYZ_ER(lab.pane.frames, 1);
    DEMO_XYZ_UST(lab);
}

void redrawView(Demo &lab) {
    ui::Batch together;
    const TrackPane &pane = lab.pane;
    DEMO_XYZ_PODG(lab);
    ZRN2_XYZ_ER(pane.frames, 0);
    ui::setFont(font::text);
    COLTEXTG(9, pane.frames.outer.x1 + 10, pane.frames.outer.y1, pane.caption());
    DEMO_XYZ_UST(lab);
    DEMO_WRITE_OK(lab);
}

void DEMO_XYZ(Demo &lab) {
    ui::clearKeys(); // what was typed before is no choice
    TrackPane &pane = lab.pane;
    const LabWindow &window = lab.w.window;
    if (!std::exchange(lab.projectionChosen, true)) {
        const Corners &outer = pane.frames.outer;
        KNOP({.x1 = outer.x1, .y1 = outer.y1, .x2 = outer.x2, .y2 = outer.y2, .width = 4, .light = 72, .dark = 70});
        pane.NGEOM = 2;
    }
    redrawView(lab);
    static constexpr ProjectionQuestion question{
        "123",
        {14, "Выбери геометрию траекторий частиц: 1 ->XY  2 ->ZY  3 ->XYZ     Esc ->EXIT"},
        {15, "Оставляем геометрию  "},
        {14, "Y / N  ?"}};
    chooseProjection(window, pane, question, [&] { redrawView(lab); });

    Log &log = lab.w.log;
    log.line("DEMO_XYZ)--------NGEOM:", pane.NGEOM);
    log.line(" DZ,DR:", lab.task.DZ(), lab.task.DR());
    log.line(" ZG(LZ+1),RG(LR+1):", lab.task.grid.length(), lab.task.grid.radius());
    log.line(" sin_psi,cos_psi:", pane.sin_psi, pane.cos_psi);
    log.line(" sin_fi,cos_fi:", pane.sin_fi, pane.cos_fi);
    log.line(" xmitr,xmatr:", pane.xmitr, pane.xmatr);
    log.line(" ymitr,ymatr:", pane.ymitr, pane.ymatr);
    log.line(" dx_tr,dy_tr:", pane.dx_tr, pane.dy_tr);
    log.line("----------------------");
}

// ---- tracks
int pauseAt(const TrackPoint &point, int DELAY_MS, double E0) {
    if (point.NP == Particle::photon && E0 < 50) return DELAY_MS;
    int shorter = E0 <= 50 ? DELAY_MS : int(DELAY_MS * std::sqrt(50 / E0));
    return int(shorter * std::sqrt(point.E / E0)); // slow particles have many short steps
}

void DEMO_TR(Demo &lab, std::span<const TrackPoint> points) {
    constexpr int flash = 127, rest = 5; // colour in which photons flash; ms after every piece
    const TrackPane &pane = lab.pane;
    const DemoButtons &buttons = *lab.buttons;
    const BeamSource &source = lab.task.source;
    int DELAY_MS = buttons.DELAY_MS();
    if (DELAY_MS == 0) return pane.draw(points, lab.colours);

    pane.strokes(points, [&](const TrackPoint &point, TrackView::Point from, TrackView::Point to) {
        if (lab.wanted() || buttons.changed()) return;
        auto draw = [&](int colour) { pane.stroke(colour, from, to); };
        int colour = lab.colours.of(point.NP), V = pauseAt(point, DELAY_MS, source.E0);
        draw(colour);
        if (V > 1 && !buttons.on(DemoButtons::inter)) {
            if (point.NP == Particle::photon) {
                ui::sleepMs(V);
                draw(flash);
                ui::sleepMs(2 * V);
                draw(colour);
            } else if (point.NP == Particle::proton || source.NP0 != Particle::photon) {
                ui::sleepMs(2 * V);
            }
        }
        ui::sleepMs(rest);
    });
}
