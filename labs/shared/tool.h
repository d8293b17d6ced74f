// A calculator's or file tool's life: a window with EXIT and New Calc, and one calculation after another until EXIT.
//
//     Tool tool(w, xraysMember);
//     SET_WIND(...);
//     tool.addButtons();
//     tool.run([&] { ... });      // draws its screen, asks, calculates; every wait in it ends by EXIT or New Calc
#pragma once
#include "shell/buttons.h"
#include "shell/workstation.h"

class Tool {
public:
    Tool(Workstation &w, const Member &member)
        : w(w)
        , member(member) {}
    ~Tool();
    Tool(const Tool &) = delete;

    /// Draws them in the lower left corner of the empty window; `own` adds the tool's other ones.
    void addButtons(const std::function<void()> &own = {});
    /// Returns by EXIT only, as by a Stop. What a calculation cannot do (LabStop) is told, and the user may choose
    /// anew.
    void run(const std::function<void()> &calculation);

    Workstation &w;
    const Member &member;
    std::shared_ptr<ButtonStrip> buttons;
};
