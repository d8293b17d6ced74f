#include "shell/track_frame.h"
#include "platform/graphics.h"
#include "shell/buttons.h"
#include "shell/texts.h"

void ZRN2_XYZ_ER(const TRACK_FRAMES &frames, int mode) {
    ui::Batch together;
    if (mode == 0) {
        ui::setColour(15);
        ui::rectangle(true, frames.outer.x1, frames.outer.y1, frames.outer.x2, frames.outer.y2);
        ui::setColour(9);
        ui::rectangle(false, frames.inner.x1, frames.inner.y1, frames.inner.x2, frames.inner.y2);
    } else if (mode == 1) {
        ui::setColour(frames.background);
        ui::rectangle(true, frames.projection.x1, frames.projection.y1, frames.projection.x2, frames.projection.y2);
    }
}

void ZRN2_PART_COL(const TRACK_COLOURS &colours) {
    ui::Batch together;
    KNOP({.x1 = 12, .y1 = 60, .x2 = 135, .y2 = 128, .width = 3, .light = 137, .dark = 158, .corner = 136});
    struct Row {
        int line, text, colour;
        const char *name;
    };
    const Row rows[] = {{70, 60, colours.electrons, "electrons"},
                        {85, 76, colours.positrons, "positrons"},
                        {102, 92, colours.photons, "photons"},
                        {118, 108, colours.protons, "protons"}};
    int before = ui::colour();
    for (const Row &row : rows) {
        ui::setColour(row.colour);
        ui::moveTo(17, row.line);
        ui::lineTo(42, row.line);
        COLTEXTG(row.colour, 52, row.text, row.name);
    }
    ui::setColour(before);
}
