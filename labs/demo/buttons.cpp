#include "labs/demo/buttons.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/buttons.h"
#include "shell/texts.h"
#include "shell/window.h"

namespace {

struct Switch {
    int x1, y1, x2, y2; // the face
    int label;          // where it begins
    const char *on, *off;
};
constexpr Switch switches[] = {{40, 530, 175, 550, 50, "  Чистка     ДА", "  Чистка    НЕТ"},
                               {40, 570, 175, 590, 50, "Задержка    ДА", "Задержка   НЕТ"},
                               {10, 610, 197, 630, 14, "  Тип  взаимод-я     ДА", "  Тип  взаимод-я   НЕТ"}};

bool inside(const Switch &s, const ui::Click &c) { return c.x > s.x1 && c.x < s.x2 && c.y > s.y1 && c.y < s.y2; }

} // namespace

void DemoButtons::DEMO_MOUSEVNT(const ui::Click &click) {
    if (click.keyState != 1) return;
    for (Number button : {erase, delay, inter}) {
        if (!inside(switches[button], click)) continue;
        bool follows = button != inter && on(inter); // and cannot be moved itself
        if (!follows && !(button == inter && FIELDS_ON)) state[button] = !state[button];
    }
}

static void paint(const Switch &s, bool on) {
    ui::Batch together;
    KNOP({.x1 = s.x1,
          .y1 = s.y1,
          .x2 = s.x2,
          .y2 = s.y2,
          .width = 3,
          .face = 16,
          .light = on ? 72 : 15,
          .dark = on ? 15 : 72,
          .corner = on ? 16 : 15});
    ui::setFont("t'Arial Cyr'h18w8ei");
    COLTEXTG(on ? 12 : 9, s.label, s.y1 + 1, on ? s.on : s.off);
    ui::setFont(font::text);
}

void DemoButtons::draw() {
    for (Number button : {erase, delay, inter}) paint(switches[button], shown[button] = on(button));
}

void DemoButtons::DEMO_KN(Number button) {
    if (button == inter) {
        bool shows = on(inter);
        set(erase, shows), set(delay, shows);
        draw();
    } else {
        paint(switches[button], shown[button] = on(button));
    }
}
