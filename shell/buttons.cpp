#include "shell/buttons.h"
#include "platform/files/codepage.h"
#include "platform/graphics.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/text.h"
#include "shell/texts.h"

static void line(int x1, int y1, int x2, int y2) {
    ui::moveTo(x1, y1);
    ui::lineTo(x2, y2);
}

void BUTTONINIT(const BUTTON &b, const std::string &label) {
    ui::Batch together;
    int right = b.x + b.width, bottom = b.y + b.height;
    BUTTONWORD(b, 1, label);
    BUTTONPRESS(b, 0);
    ui::setColour(0); // the black frame leaves the corners free
    line(b.x - 2, b.y - 3, right + 2, b.y - 3);
    line(b.x - 3, b.y - 2, b.x - 3, bottom + 2);
    line(b.x - 2, bottom + 3, right + 2, bottom + 3);
    line(right + 3, b.y - 2, right + 3, bottom + 2);
}

bool BUTTONHIT(const BUTTON &b, int x, int y) {
    return x >= b.x && x <= b.x + b.width && y >= b.y - 3 && y <= b.y + b.height + 3;
}

void BUTTONPRESS(const BUTTON &b, int state) {
    ui::Batch together;
    int right = b.x + b.width, bottom = b.y + b.height;
    ui::setColour(state % 2 ? 8 : 15);
    line(b.x - 1, b.y - 1, b.x - 1, bottom);
    line(b.x - 1, b.y - 1, right, b.y - 1);
    line(b.x - 2, b.y - 2, b.x - 2, bottom + 1);
    line(b.x - 2, b.y - 2, right + 1, b.y - 2);
    ui::setColour(state % 2 ? 15 : 8);
    line(b.x - 1, bottom + 1, right, bottom + 1);
    line(b.x - 2, bottom + 2, right, bottom + 2);
    line(right + 1, b.y - 1, right + 1, bottom + 2);
    line(right + 2, b.y - 2, right + 2, bottom + 2);
}

void BUTTONWORD(const BUTTON &b, int state, const std::string &label) {
    ui::Batch together;
    ui::setColour(b.face);
    ui::rectangle(true, b.x, b.y, b.x + b.width, b.y + b.height);
    std::string shown = trimmed(label);
    int colour = state == 1 ? b.label1 : state == 2 ? b.label2 : b.face;
    COLTEXTG(colour, b.x + b.width / 2 - ui::textWidth(shown) / 2, b.y + 1, shown);
}

void KNOP(const KNOP_FRAME &f) {
    ui::Batch together;
    int before = ui::setColour(f.face);
    ui::rectangle(true, f.x1, f.y1, f.x2, f.y2);
    for (int e = 1; e <= f.width; ++e) {
        ui::setColour(f.light);
        line(f.x1 - e, f.y2 + e, f.x1 - e, f.y1 - e);
        line(f.x1 - e + 1, f.y1 - e, f.x2 + e, f.y1 - e);
        ui::setColour(f.dark);
        line(f.x2 + e, f.y1 - e + 1, f.x2 + e, f.y2 + e);
        line(f.x2 + e - 1, f.y2 + e, f.x1 - e + 1, f.y2 + e);
    }
    ui::setColour(f.corner);
    line(f.x1, f.y1, f.x1 - f.width, f.y1 - f.width);
    ui::setColour(f.face);
    line(f.x2, f.y2, f.x2 + f.width, f.y2 + f.width);
    ui::setColour(before);
}

/// Long labels take narrow letters.
void ButtonStrip::write(const Entry &entry, int state) {
    ui::Batch together;
    ui::setFont(font::text);
    if (ui::textWidth(entry.label) > entry.button.width) ui::setFont(font::narrow);
    BUTTONWORD(entry.button, state, entry.label);
    ui::setFont(font::text);
}

void ButtonStrip::add(const BUTTON &button, const std::string &label, std::function<void()> action, bool atOnce) {
    BUTTONINIT(button);
    entries.push_back({button, label, std::move(action), atOnce});
    write(entries.back(), 1);
}

void ButtonStrip::addArea(const Box &area, std::function<void(int x, int y)> action) {
    const BUTTON button{area.x, area.y, area.width, area.height, 0, 0, 0};
    entries.push_back({button, "", [this, action] { action(clickX, clickY); }, false});
}

void ButtonStrip::flash(std::size_t number, const std::string &newLabel, int ms) {
    Entry &entry = entries.at(number);
    BUTTONPRESS(entry.button, 1);
    write(entry, 2);
    ui::sleepMs(ms);
    entry.label = newLabel;
    BUTTONPRESS(entry.button, 0);
    write(entry, 1);
}

int ButtonStrip::cycle(std::size_t number, int state, std::span<const char *const> captions,
                       const std::function<bool(int)> &allowed, int ms) {
    int count = int(captions.size()), next = state;
    do next = (next + 1) % count;
    while (next != state && allowed && !allowed(next));
    flash(number, captions[std::size_t(next)], ms);
    return next;
}

void ButtonStrip::listen(std::shared_ptr<ButtonStrip> strip) {
    ui::onClick([strip](ui::Click click) { strip->click(click.x, click.y); });
}

void ButtonStrip::click(int x, int y) {
    for (std::size_t i = 0; i < entries.size(); ++i)
        if (BUTTONHIT(entries[i].button, x, y)) {
            if (entries[i].atOnce) return entries[i].action();
            {
                std::lock_guard lock(mutex);
                clicks.push_back({i, x, y}), ++pending;
            }
            ui::passPause(true); // until the lab has performed it
            break;
        }
    if (frame.runs(lab)) return;
    frame.askAgain(true);
    while (perform()) {}
    frame.askAgain();
}

bool ButtonStrip::perform() {
    if (!waiting()) return false;
    Clicked next;
    {
        std::lock_guard lock(mutex);
        if (clicks.empty()) return false;
        next = clicks.front();
        clicks.pop_front(), --pending;
    }
    struct Served {
        const ButtonStrip &strip;
        ~Served() { ui::passPause(strip.waiting()); }
    } served{*this};
    clickX = next.x, clickY = next.y;
    try {
        entries[next.entry].action();
    } catch (const ui::Stopped &) {} // ends what the button has asked; the lab still has its results to write
    return true;
}

void ButtonStrip::forget() {
    std::lock_guard lock(mutex);
    clicks.clear(), pending = 0;
    ui::passPause(false);
}

void ButtonStrip::wait() {
    while (!perform()) frame.pause(20); // the command thread takes the clicks, in their order with the menus
}
