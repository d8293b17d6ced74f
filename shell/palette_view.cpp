#include "platform/files/log.h"
#include "platform/graphics.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/window.h"
#include "shell/texts.h"
#include "shell/window.h"

namespace {
struct Group {
    int first, last;
    const char *label;
    int colour, x, y;                   // of the label
    int left, step, width, top, bottom; // of its swatches
};
constexpr Group groups[] = {
    {0, 20, "Standart pal", 1, 200, 5, 20, 20, 18, 35, 60},
    {21, 50, "Gray pal (21-50)", 50, 120, 64, 20, 12, 10, 80, 105},
    {51, 70, "Blue pal (51-70)", 51, 80, 108, 20, 12, 10, 125, 150},
    {71, 85, "Blue-Gray (71-85)", 71, 280, 110, 270, 12, 10, 125, 150},
    {86, 105, "Green pal (86-105)", 86, 60, 150, 20, 12, 10, 167, 192},
    {106, 120, "Color 1 (106-120)", 107, 290, 150, 270, 12, 10, 167, 192},
    {121, 139, "Color 2 (121-139)", 122, 50, 193, 20, 12, 10, 210, 235},
    {140, 155, "Color 3 (140-155)", 141, 300, 193, 260, 12, 10, 210, 235},
    {156, 179, "Color 4 (156-179)", 179, 90, 237, 20, 12, 10, 253, 278},
    {180, 199, "Windows pal (180-199)", 180, 130, 283, 95, 13, 10, 300, 330},
    {200, 229, "Random pal (200-229)", 200, 70, 340, 20, 12, 10, 360, 385},
    {230, 255, "Random pal (230-255)", 230, 70, 385, 20, 12, 10, 405, 430},
};
} // namespace

static void writeTable(const LabWindow &window) {
    Log table;
    table.replace("pal.tab");
    table.line("  i     kr      kg      kb    color (16-й)");
    table.line(std::string(42, '-'));
    for (std::size_t i = 0; i < window.PALETTE.size(); ++i) {
        std::uint32_t c = window.PALETTE[i];
        table.write("(I3,5X,I3,5X,I3,5X,I3,5X,Z7)", i, c & 255, c >> 8 & 255, c >> 16, c);
    }
    table.close();
}

void PALVIEW(const LabWindow &window, Log &log) {
    writeTable(window);
    ui::maximise();
    ui::tile();
    ui::setBackgroundRgb(window.PALETTE[15]);
    ui::clearScreen();
    for (const Group &group : groups) {
        COLTEXTG(group.colour, group.x, group.y, group.label);
        for (int i = group.first, x = group.left; i <= group.last; ++i, x += group.step) {
            ui::setColour(i);
            ui::rectangle(true, x, group.top, x + group.width, group.bottom);
            if (group.first == 0) COLTEXTG(1, x, 20, formatted("(I2)", i));
        }
    }
    log.line("PALVIEW) dummy4:", int(ui::saveImage("pal.bmp", 5, 5, 630, 470)));
    ui::messageBox(" ", " ДЛЯ ПРОДОЛЖЕНИЯ РАБОТЫ НАЖМИ  Space Bar");
    ui::readKey();
}
