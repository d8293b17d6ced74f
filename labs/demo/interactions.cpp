#include "labs/demo/interactions.h"
#include "platform/graphics.h"
#include "platform/text.h"
#include "shell/buttons.h"
#include "shell/texts.h"

namespace {

struct Row {
    const char *title, *label; // of the energy
};
const Row rows[] = {{" Ионизация (e- e+):", "Ede:"}, {" Тормозное изл.:", "Eγ:"}, {" Аннигиляция:", "Eγ:"},
                    {" Комптон эффект:", "Ee-:"},    {" Фотоэффект:", "Ee-:"},    {" Образование пар:", "Ee+:"},
                    {" Ионизация (p):", "Ee-:"}};

/// An interaction is known by its two products.
struct Event {
    bool byPhoton;
    int NP, NP1;
    std::size_t row;
    bool second;     // the energy of the second product is shown
    const char *lit; // the title while it happens
};
const Event events[] = {{false, 1, 1, 0, false, " Ионизация  e-    "}, {false, 1, 2, 0, false, " Ионизация     e+ "},
                        {false, 1, 0, 1, true, " Тормозное изл.:"},    {false, 2, 0, 1, true, " Тормозное изл.:"},
                        {false, 0, 0, 2, true, " Аннигиляция:"},       {true, 1, 0, 3, false, " Комптон:"},
                        {true, 0, 1, 4, true, " Фотоэффект:"},         {true, 1, 2, 5, true, " Образование пар:"},
                        {false, 1, 3, 6, false, " Ионизация  p :"}};

int top(std::size_t row) { return 245 + 36 * int(row); }

void title(std::size_t row, int colour, const std::string &text) {
    ui::setColour(3);
    ui::rectangle(true, 15, top(row), 204, top(row) + 17);
    COLTEXTG(colour, 15, top(row), text);
}

void value(int x, int width, std::size_t row, const std::string &text) {
    int y = top(row) + 18;
    ui::setColour(3);
    ui::rectangle(true, x, y, x + width, y + 18);
    COLTEXTG(12, x, y, text);
}

} // namespace

std::optional<ShownInteraction> shownInteraction(const Transport &t, bool byPhoton) {
    for (const Event &event : events)
        if (event.byPhoton == byPhoton && event.NP == t.particle.NP && event.NP1 == t.secondary.NP)
            return ShownInteraction{event.row, event.lit, rows[event.row].label,
                                    event.second ? t.secondary.E : t.particle.E};
    return {};
}

InteractionPanel::InteractionPanel(const LabWindow &window, std::function<void()> rest)
    : rest(std::move(rest)) {
    ui::Batch together;
    ui::setColourRgb(window.BK_RGB);
    ui::rectangle(true, 7, 242, 208, 510);
    KNOP({.x1 = 10, .y1 = 245, .x2 = 205, .y2 = 500, .width = 3, .face = 3, .light = 15, .dark = 8, .corner = 15});
    ui::setFont(font::closer);
    for (std::size_t row = 0; row < std::size(rows); ++row) {
        title(row, 9, rows[row].title);
        COLTEXTG(9, 20, top(row) + 18, "N:");
        COLTEXTG(9, 86, top(row) + 18, rows[row].label);
        COLTEXTG(12, 70, top(row) + 18, "0");
    }
}

void InteractionPanel::DEMO_OK_INT(const Transport &t, bool byPhoton) {
    const auto shown = shownInteraction(t, byPhoton);
    if (!shown) return;
    {
        ui::Batch together;
        ui::setFont(font::closer);
        title(shown->row, 12, shown->title);
        value(40, 45, shown->row, formatted("(I4)", ++N[shown->row]));
        value(130, 74, shown->row, formatted("(F7.3)", shown->E));
    }
    rest();
    ui::setFont(font::closer);
    title(shown->row, 9, rows[shown->row].title);
}
