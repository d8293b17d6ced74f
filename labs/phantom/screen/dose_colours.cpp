#include "labs/phantom/screen/dose_colours.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/texts.h"
#include <algorithm>

static std::uint32_t band(int i) {
    static constexpr int bands[][3] = {{169, 183, 215}, {36, 186, 251}, {0, 255, 255}, {0, 255, 0}, {255, 255, 0},
                                       {255, 150, 100}, {253, 0, 191},  {255, 0, 0},   {0, 0, 255}};
    int tenth = i * 10 / 255;
    if (tenth == 0) return ui::rgb(255 - 3 * i, 255 - 3 * i, 255 - 3 * i);
    const int(&c)[3] = bands[std::min(tenth, 9) - 1];
    return ui::rgb(c[0], c[1], c[2]);
}

DosePalette dosePalette(int N_PAL) {
    // Palettes 3 to 5 take one part of white after another, each over 85 entries: 0 red, 1 green, 2 blue.
    static constexpr int order[][3] = {{0, 1, 2}, {2, 1, 0}, {2, 0, 1}};
    DosePalette colours{};
    for (int i = 1; i < 256; ++i) {
        std::uint32_t &colour = colours[std::size_t(i)];
        if (N_PAL == 1) {
            int v = 255 - i * 3 / 4;
            colour = ui::rgb(v, v, v);
        } else if (N_PAL == 2) {
            colour = band(i);
        } else {
            int part[3] = {255, 255, 255};
            for (int k = 0; k < 3; ++k) part[order[N_PAL - 3][k]] -= 3 * std::clamp(i - 85 * k, 0, 85);
            colour = ui::rgb(part[0], part[1], part[2]);
        }
    }
    return colours;
}

void PHAN_GROPAL(const DosePalette &palette, int x, int y) {
    ui::Batch together;
    auto line = [](int x1, int y1, int x2, int y2) {
        ui::moveTo(x1, y1);
        ui::lineTo(x2, y2);
    };
    for (int i = 1; i < 256; ++i) {
        ui::setColourRgb(palette[std::size_t(i)]);
        line(x, y - i, x + 15, y - i);
    }
    ui::setColour(0);
    ui::rectangle(false, x - 1, y - 256, x + 16, y);
    line(x + 30, y, x + 30, y - 255);
    ui::setFont(font::small);
    for (int k = 0; k <= 10; ++k) {
        int at = y - k * 51 / 2;
        line(x + 30, at, x + 35, at);
        COLTEXTG(0, x + 40, at - 7, k == 0 ? "0" : k == 10 ? "1" : "0." + std::to_string(k));
    }
    ui::setFont(font::text);
}
