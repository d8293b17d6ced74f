#include "labs/bf/view.h"
#include "labs/bf/state.h"
#include "labs/shared/number_fields.h"
#include "platform/files/log.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <algorithm>

static constexpr int substances[] = {60, 19}, planes = 10, ink = BarrierPicture::ink;

void layOut(Bf &lab) {
    BarrierPicture &pane = lab.pane;
    pane.place({10, 225, 290, 530}, {28, 243, 272, 512});
    LabWindow &window = lab.w.window;
    int width = window.nxp + 1, height = window.nyp + 1;
    lab.panel = {310, 100, width - 30, height - 70}; // nxmi_or, nyma_or, nxma_or, nymi_or
    window.MSG_BOX = {50, height - 50, 900, 20};

    pane.logPlaces(lab.w.log, "FN_ERS) ", lab.panel);
}

static void scale(Bf &lab) {
    BarrierPicture &pane = lab.pane;
    bool barrier = lab.task.NTGEOM == BfTask::barrier;
    pane.scale(zonesTo(lab.task, lab.results.back().depth).length() * (barrier ? 1.12 : 1.02), lab.task.source.axis);
    lab.w.log.line("FN_GEOMB) Окно барьера dy/dx=", pane.ymatr / pane.xmatr);
    lab.w.log.line("FN_GEOMB) xmatr,ymatr:", pane.xmatr, pane.ymatr);
}

static void writeDepth(const Bf &lab, double Z) {
    const Corners &inner = lab.pane.frames.inner;
    ui::setFont(BarrierPicture::letters);
    ui::setColour(BarrierPicture::paper);
    ui::rectangle(true, inner.x1 + 30, inner.y2 + 1, inner.x2, inner.y2 + 17);
    COLTEXTG(ink, inner.x1 + 35, inner.y2 + 1, "Z(см) = " + fieldText(Z, 9));
}

/// The matter up to a depth, over the full height.
static void matter(const Bf &lab, double end) {
    const bool one = lab.task.LZ == 1 || end <= lab.task.substances[0].DZ;
    const BarrierPicture::Layer layers[] = {{one ? end : lab.task.substances[0].DZ, substances[0]},
                                            {end, substances[1]}};
    lab.pane.drawLayers(std::span(layers).first(one ? 1 : 2));
}

void drawGeometry(Bf &lab) {
    ui::Batch together;
    scale(lab);
    const BarrierPicture &pane = lab.pane;
    const Corners &outer = pane.frames.outer, &inner = pane.frames.inner;
    const bool barrier = lab.task.NTGEOM == BfTask::barrier;
    const int middle = (inner.y1 + inner.y2) / 2;
    pane.drawFrame();
    ui::setFont(BarrierPicture::letters);
    COLTEXTG(ink, inner.x1 + 35, inner.y1 - 18, pane.upwards() + ("max(см) = " + fieldText(pane.ymatr, 9)));
    ui::setColour(50);
    ui::rectangle(true, inner.x1 - 15, middle - 10, inner.x1 - 2, middle + 10);
    ui::setColour(12);
    ui::rectangle(true, inner.x1 - 18, middle - 3, inner.x1 + 3, middle + 3);
    if (barrier) {
        bool pencil = lab.task.source.num_angl == BeamSource::pencil;
        ui::setFont(font::heading);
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
    const bool dark = !small && share <= 0.99, inside = half > 20 * pixel; // of a smaller one it stands above
    ui::setFont(font::heading);
    COLTEXTG(dark && inside ? 15 : ink, box.x1 + int(near / pixel) + 4,
             (box.y1 + box.y2) / 2 - 20 - (inside ? 0 : int(half / pixel)), "D");
    ui::setFont(font::text);
}
