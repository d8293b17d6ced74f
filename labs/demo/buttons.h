// The three switches below the track view, and the pauses that they set.
#pragma once
#include "platform/input.h"
#include <array>
#include <atomic>

/// Clicks flip the states at once; the lab's thread draws the switches and acts on them between histories.
class DemoButtons {
public:
    enum Number { erase, delay, inter };

    /// With fields the interactions cannot be shown: there is almost nothing to collide with.
    DemoButtons(bool FIELDS_ON, int DELAY_SET)
        : FIELDS_ON(FIELDS_ON)
        , DELAY_SET(DELAY_SET) {}

    void DEMO_MOUSEVNT(const ui::Click &click);

    bool on(Number button) const { return state[button].load(std::memory_order_relaxed); }
    int DELAY_MS() const { return on(delay) ? DELAY_SET : 0; }
    /// A switch shows another state than it has.
    bool changed(Number button) const { return on(button) != shown[button]; }
    bool changed() const { return changed(erase) || changed(delay) || changed(inter); }

    void set(Number button, bool on) { state[button] = on; }
    /// Draws a switch in its state. The other two follow the interaction display.
    void DEMO_KN(Number button);
    void draw(); // all three as they are

private:
    std::array<std::atomic<bool>, 3> state{};
    std::array<bool, 3> shown{};
    bool FIELDS_ON;
    int DELAY_SET; // ms
};
