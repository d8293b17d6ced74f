#include "labs/shared/task_window.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"

static constexpr KNOP_FRAME colourBox{
    .x1 = 12, .y1 = 76, .x2 = 135, .y2 = 142, .width = 3, .light = 137, .dark = 158, .corner = 136},
    energyBox{.x1 = 12, .y1 = 152, .x2 = 135, .y2 = 245, .width = 3, .light = 137, .dark = 158, .corner = 136};

static void cover(const LabWindow &window, const TaskWindow &look, Log &log) {
    const std::filesystem::path file = onDisk(look.picture);
    const std::string name = look.picture.filename().string();
    log.line(" " + name + " phath =", file.string());
    if (coverWindow(window, file, look.width, look.height))
        log.line(" ширина, высота рис. " + name + "(пикс) =", look.width, look.height);
    else
        log.line(" File " + name + " not found");
}

void openTaskWindow(LabWindow &window, const TaskWindow &look, Log &log) {
    SET_WIND(window, look.screen, log);
    cover(window, look, log);
    SET_FONT(log);
    ui::Batch together;
    const int h = window.ngyt;
    ui::setFont("t'Arial Cyr'h18w10e");
    for (const TaskWindow::Heading &one : {look.shadow, look.top}) COLTEXTG(one.colour, one.x, one.y, look.heading);
    ui::setFont(font::heading);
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
        ui::setColour(inside ? look.screen.background : look.frame);
        ui::rectangle(inside, 1, window.nyp - 23, window.nxp, window.nyp - 1);
    }
    window.MSG_BOX = {2, window.nyp - 22, window.nxp - 3, 19};
    colourLegend(colourBox, {});
    energyLegend(energyBox);
}

void showTask(const LabWindow &window, int colour, const std::string &constants, const std::string &title) {
    COLTEXTG(colour, 750, 3, constants);
    COLTEXTG(colour, 307, window.ngyt + 2, title);
}

void showCutoffs(const Transport &t) {
    ui::setFont(font::heading);
    energyLegendValues(energyBox, t.EEL, t.EGL, t.EPL);
    ui::setFont(font::text);
}
