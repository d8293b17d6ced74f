#include "labs/shared/projections.h"
#include "platform/graphics.h"
#include "shell/entry.h"
#include "shell/texts.h"
#include <cctype>

void chooseProjection(const LabWindow &window, TrackPane &pane, const ProjectionQuestion &question,
                      const std::function<void()> &show) {
    bool accepted = false;
    while (!accepted) {
        MESSAGE(window, question.choose.colour, question.choose.text);
        char key = askKey(std::string(question.keys) + char(Key::escape));
        if (key == Key::escape) {
            std::string kept = question.keep.text + std::to_string(pane.NGEOM) + "   Y / N ?";
            accepted = askYesNo(window, question.keep.colour, kept);
        } else {
            pane.NGEOM = key - '0';
            show();
            accepted = askYesNo(window, question.accept.colour, question.accept.text);
        }
    }
    MESSAGE(window, 14, " ");
}

void ZRN2_G34_CH(const LabWindow &window, TrackPane &pane, const std::function<void()> &show) {
    constexpr double step = 0.01; // of the squared sine
    struct Angle {
        char key;
        double &square;
        double least, most;
    };
    const Angle xyz[] = {{'X', pane.a_fi, 0.01, 0.5}, {'Y', pane.a_psi, 0.03, 0.97}};
    const Angle zxy[] = {{'X', pane.a_fi, 0.25, 0.99}, {'Z', pane.a_rot, 0.03, 0.97}};
    if (pane.NGEOM < 3) return;
    const auto &angles = pane.NGEOM == 3 ? xyz : zxy;
    MESSAGE(window, 155, std::string("Change angles: X or ") + angles[1].key + " and <- or ->     Esc ->EXIT");
    const Angle *chosen = &angles[0];
    for (;;) {
        Key key = INKEY_1();
        if (key.KEY_CODE == Key::escape) return;
        for (const Angle &angle : angles)
            if (std::toupper(key.KEY_CODE) == angle.key) chosen = &angle;
        if (key.KEY_CODE2 != Key::left && key.KEY_CODE2 != Key::right) continue;
        double before = chosen->square;
        chosen->square = std::clamp(before + (key.KEY_CODE2 == Key::right ? step : -step), chosen->least, chosen->most);
        if (chosen->square != before) show();
    }
}

void chooseColours(const LabWindow &window, const ColourChoice &choice) {
    const int y = window.MSG_BOX.y;
    int c = 0;
    auto showColour = [&] {
        ui::Batch together;
        MESSAG_1(window, choice.ink, choice.number, y, formatted("(I3)", c));
        ui::setColour(c);
        ui::rectangle(true, choice.swatch, y + 5, choice.end, y + 15);
    };
    auto show = [&] {
        choice.show();
        c = choice.colour();
        showColour();
    };
    show();
    for (;;) {
        Key key = INKEY_1();
        if (key.KEY_CODE == Key::escape) break;
        if (key.KEY_CODE == '+' || key.KEY_CODE == '-') {
            c = (c + (key.KEY_CODE == '+' ? 1 : 255)) % 256;
            showColour();
        } else if (std::toupper(key.KEY_CODE) == 'Y') {
            choice.colour() = c;
            choice.redraw();
        } else if (choice.choose(key.KEY_CODE2)) {
            show();
        }
    }
    MESSAG_1(window, 15, 20, y, std::string(110, ' '));
}
