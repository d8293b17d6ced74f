// The button "Part. YES" or "Part. NO": whether the tracks of the histories to come are drawn.
#pragma once
#include "physics/transport.h"
#include "scoring/task_file.h"
#include "shell/buttons.h"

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
        every = drawn;
    }
    /// The histories whose tracks are drawn have ended.
    void ended() {
        if (drawn) change();
    }
    /// The user has asked for the tracks of all histories from then on.
    bool everyOne() const { return every; }

private:
    void change() {
        static constexpr const char *captions[] = {"Part. NO", label};
        drawn = buttons.cycle(number, drawn, captions, {}, 150) == 1;
    }

    ButtonStrip &buttons;
    RunWords &run;
    const Transport &t;
    bool drawn = true, every = false;
};
