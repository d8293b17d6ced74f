#include "labs/shared/barrier_picture.h"
#include "platform/files/log.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <cmath>

void BarrierPicture::place(const Corners &outer, const Corners &inner) {
    frames.outer = outer, frames.inner = inner;
    frames.projection = {inner.x1 + 3, inner.y1 + 3, inner.x2 - 1, inner.y2 - 3};
    frames.background = paper;
}

void BarrierPicture::logPlaces(Log &log, const std::string &routine, const Corners &results) const {
    const Corners &outer = frames.outer, &inner = frames.inner;
    log.line(routine + "Параметры графического окна барьера:");
    log.line(" nxmio,nxmao:", outer.x1, outer.x2);
    log.line(" nymio,nymao:", outer.y2, outer.y1);
    log.line(" nxmir,nxmar:", inner.x1, inner.x2);
    log.line(" nymir,nymar:", inner.y2, inner.y1);
    log.line(routine + "Параметры окна результатов:");
    log.line(" nxmi_or,nxma_or:", results.x1, results.x2);
    log.line(" nyma_or,nymi_or:", results.y1, results.y2);
}

void BarrierPicture::scale(double length, const Direction &beam) {
    const Corners &box = frames.projection;
    const double across = std::hypot(beam.WX, beam.WY);
    NGEOM = 2, cos_psi = 0, sin_psi = 1, cos_fi = 1, sin_fi = 0;
    if (across > 1e-6) cos_fi = beam.WY / across, sin_fi = beam.WX / across;
    xmitr = 0, xmatr = length;
    dx_tr = dy_tr = xmatr / (box.x2 - box.x1);
    ymatr = 0.5 * dy_tr * (box.y2 - box.y1), ymitr = -ymatr;
}

const char *BarrierPicture::upwards() const {
    constexpr double aslant = 0.01;
    return std::abs(sin_fi) < aslant ? "Y" : std::abs(cos_fi) < aslant ? "X" : "XY";
}

void BarrierPicture::drawFrame() const {
    ui::Batch together;
    const Corners &outer = frames.outer, &inner = frames.inner;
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
    COLTEXTG(ink, inner.x1 - 8, inner.y1 - 15, upwards());
    COLTEXTG(ink, inner.x2 + 5, middle - 8, "Z");
    ui::setFont(font::heading);
    COLTEXTG(4, inner.x1 - 13, middle - 28, "S");
}

void BarrierPicture::drawLayers(std::span<const Layer> layers) const {
    ui::Batch together;
    ZRN2_XYZ_ER(frames, 1);
    Viewport inside(*this);
    const double seen = 3 * dx_tr; // thinner sheets are drawn so wide, over their neighbours
    for (bool thin : {false, true}) {
        double from = 0;
        for (const Layer &layer : layers) {
            const double start = thin ? std::min(from, layers.back().end - seen) : from;
            ui::setColour(layer.colour);
            if ((layer.end - from < seen) == thin)
                ui::rectangleW(true, start, ymitr, std::max(layer.end, start + seen), ymatr);
            from = layer.end;
        }
    }
}
