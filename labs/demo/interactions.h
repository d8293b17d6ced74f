// The panel that names every interaction as it happens, and counts it.
#pragma once
#include "physics/transport.h"
#include "shell/window.h"
#include <functional>

class InteractionPanel {
public:
    /// Draws it empty. `rest` holds an interaction before the user's eyes.
    explicit InteractionPanel(const LabWindow &window, std::function<void()> rest);

    /// The products of an interaction, as the step left them: `byPhoton` or by a charged particle.
    void DEMO_OK_INT(const Transport &t, bool byPhoton);

private:
    std::array<int, 7> N{};
    std::function<void()> rest;
};
