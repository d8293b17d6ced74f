// The button "Part. YES" or "Part. NO": whether the tracks of the histories to come are drawn.
#pragma once
#include "physics/transport.h"
#include "scoring/task_file.h"
#include "shell/buttons.h"
#include <utility>

class TracksButton {
public:
    TracksButton(ButtonStrip &buttons, RunWords &run, const Transport &t)
        : buttons(buttons)
        , run(run)
        , t(t) {}
    static constexpr const char *label = "Part. YES"; // at first
    std::size_t number = 0;                           // in the strip

    /// The user wants the tracks of all further histories, or of none.
    void press() {
        if (t.NIST >= run.NISTM) return;
        change();
        run.NTR = drawn ? run.NISTM : t.NIST;
        more = drawn;
    }
    /// The histories whose tracks are drawn have ended.
    void ended() {
        if (drawn) change();
    }
    /// Whether the user has asked for more tracks since this was asked last.
    bool asksForMore() { return std::exchange(more, false); }

private:
    void change() {
        static constexpr const char *captions[] = {"Part. NO", label};
        drawn = buttons.cycle(number, drawn, captions, {}, 150) == 1;
    }

    ButtonStrip &buttons;
    RunWords &run;
    const Transport &t;
    bool drawn = true, more = false; // NTR_PART
};
