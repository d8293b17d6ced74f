/*
 * Draws the fixed parts of a task lab's window, then fills in what becomes known later.
 * openTaskWindow() or openPlainWindow() comes first and sets the screen, labels, legends and
 * MSG_BOX. showTask() and the cut-off functions then write beside those labels and into the same
 * legend box, so their coordinates must change together.
 */
#include "labs/shared/task_window.h"
#include "platform/files/log.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include "shell/track_frame.h"

static constexpr KNOP_FRAME colourBox{
    .x1 = 12, .y1 = 76, .x2 = 135, .y2 = 142, .width = 3, .light = 137, .dark = 158, .corner = 136},
    energyBox{.x1 = 12, .y1 = 152, .x2 = 135, .y2 = 245, .width = 3, .light = 137, .dark = 158, .corner = 136},
    plainEnergyBox{.x1 = 12, .y1 = 140, .x2 = 135, .y2 = 235, .width = 3, .light = 137, .dark = 158, .corner = 136};

/// The lab's name over its shadow; then texts take the font of headings.
static void writeHeading(const char *heading, const TaskWindow::Heading &shadow, const TaskWindow::Heading &top) {
    ui::setFont("t'Arial Cyr'h18w10e");
    // The shadow is drawn first, so that the top copy covers it where they overlap.
    for (const TaskWindow::Heading &one : {shadow, top}) COLTEXTG(one.colour, one.x, one.y, heading);
    ui::setFont(font::heading);
}

void openTaskWindow(LabWindow &window, const TaskWindow &look, Log &log) {
    SET_WIND(window, look.screen, log);
    if (coverWindow(window, look.picture, look.width, look.height, log))
        log.line(" ширина, высота рис. " + look.picture.filename().string() + "(пикс) =", look.width, look.height);
    SET_FONT(log);
    ui::Batch together;
    // The rows hang on ngyt: with 16 the label HISTORIES stands at y = 24, and its field runs from
    // 22 to 39.
    const int h = window.ngyt;
    writeHeading(look.heading, look.shadow, look.top);
    COLTEXTG(look.labels, 310, 3, "FILE DATA:");
    COLTEXTG(look.labels, 650, 3, "FILE CONST:");
    COLTEXTG(look.labels, 10, h + 8, "HISTORIES =");
    COLTEXTG(look.time, 10, 2 * h + 13, "t =");
    COLTEXTG(look.time, 82, 2 * h + 13, "m"); // beside the fields of the counter
    COLTEXTG(look.time, 137, 2 * h + 13, "s");
    auto field = [](int x1, int y1, int x2, int light, int dark) {
        KNOP({.x1 = x1, .y1 = y1, .x2 = x2, .y2 = y1 + 17, .width = 2, .light = light, .dark = dark, .corner = 21});
    };
    field(115, h + 6, 230, look.light, look.dark);
    field(34, 2 * h + 13, 77, 24, 8);
    field(102, 2 * h + 13, 132, 24, 8);
    for (bool inside : {true, false}) { // the status line, on the paper that its messages leave behind
        // The fill comes first, or it would cover the frame. MSG_BOX below begins one pixel
        // further in, at x = 2 and nyp - 22, so that messages leave the frame's left and top edges
        // alone.
        ui::setColour(inside ? look.screen.background : look.frame);
        ui::rectangle(inside, 1, window.nyp - 23, window.nxp, window.nyp - 1);
    }
    window.MSG_BOX = {2, window.nyp - 22, window.nxp - 3, 19};
    colourLegend(colourBox, {});
    energyLegend(energyBox);
}

void openPlainWindow(LabWindow &window, const PlainWindow &look, Log &log) {
    constexpr int labels = 9;
    SET_WIND(window, look.screen, log);
    SET_FONT(log);
    ui::Batch together;
    const int h = window.ngyt;
    writeHeading(look.heading, look.shadow, look.top);
    COLTEXTG(labels, 10, h + 3, "HISTORIES =");
    COLTEXTG(look.time, 10, 2 * h + 3, "t =");
    COLTEXTG(look.time, 79, 2 * h + 3, "m"); // beside the fields of the counter
    COLTEXTG(look.time, 129, 2 * h + 3, "s");
    COLTEXTG(labels, 220, 2, "FILE DATA:");
    COLTEXTG(labels, 600, 2, "FILE CONST:");
    // status is counted up from the bottom: with nyp 600 and status 25 the box begins at y = 575.
    window.MSG_BOX = {10, window.nyp - look.status, window.nxp - 30, 20};
    ZRN2_PART_COL({});
    energyLegend(plainEnergyBox);
}

// The fixed x of 750 puts the constants to the right of the label at 650 in the tiled window.
void showTask(const LabWindow &window, int colour, const std::string &constants, const std::string &title) {
    COLTEXTG(colour, 750, 3, constants);
    COLTEXTG(colour, 307, window.ngyt + 2, title);
}

static void showCutoffs(const KNOP_FRAME &box, const Transport &t) {
    // The values are written in the heading font; afterwards the window stays in font::text, so
    // later texts that need headings must set their font again.
    ui::setFont(font::heading);
    energyLegendValues(box, t.EEL, t.EGL, t.EPL);
    ui::setFont(font::text);
}
void showCutoffs(const Transport &t) { showCutoffs(energyBox, t); }
void showPlainCutoffs(const Transport &t) { showCutoffs(plainEnergyBox, t); }
