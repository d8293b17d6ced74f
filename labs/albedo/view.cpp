#include "labs/albedo/view.h"
#include "labs/albedo/state.h"
#include "labs/shared/panels.h"
#include "shell/texts.h"

void layOut(Albedo &lab) {
    LabWindow &window = lab.w.window;
    const int width = window.nxp + 1, height = window.nyp + 1;
    lab.pane.place({10, 165, 285, 522}, {30, 183, 265, 504});
    lab.panel = {305, 80, width - 10, height - 80};
    window.MSG_BOX = {275, height - 50, 800, 20};
    lab.pane.logPlaces(lab.w.log, "ALB_ERS) ", lab.panel);
    clearPaper(lab.panel);
}

void ALB_GEOMB(Albedo &lab) {
    ui::Batch together;
    const AlbedoTask &task = lab.task;
    BarrierPicture &pane = lab.pane;
    const Corners &inner = pane.frames.inner;
    pane.scale(task.DZ() * 1.05, task.source.axis);
    pane.drawFrame();
    ui::setFont("t'Arial Cyr'h16w5"); // two of them stand side by side
    auto size = [](const std::string &name, double cm) { return name + formatted("('(мм) = ',1P,E9.3)", 10 * cm); };
    const int ink = BarrierPicture::ink, below = inner.y2 + 1;
    COLTEXTG(ink, inner.x1 + 35, inner.y1 - 17, size(pane.upwards() + std::string("max"), pane.ymatr));
    COLTEXTG(ink, inner.x1 - 15, below, size("Zmax", task.DZ()));
    COLTEXTG(ink, inner.x1 + 115, below, size("Rmax", task.DR()));
    const BarrierPicture::Layer layers[] = {{task.layers[0].d, 140}, {task.DZ(), 120}};
    pane.drawLayers(std::span(layers).first(std::size_t(task.LZ)));
    ui::setFont(font::text);
}
