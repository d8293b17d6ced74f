// The panel that names every interaction as it happens, and counts it.
#pragma once
#include "physics/transport.h"
#include "shell/window.h"
#include <functional>
#include <optional>

/// An interaction as the panel shows it.
struct ShownInteraction {
    std::size_t row;
    const char *title, *label; // while it happens; of its energy
    double E;
};
/// By its products, as the step left them: `byPhoton` or by a charged particle.
std::optional<ShownInteraction> shownInteraction(const Transport &t, bool byPhoton);

class InteractionPanel {
public:
    /// Draws it empty. `rest` holds an interaction before the user's eyes.
    explicit InteractionPanel(const LabWindow &window, std::function<void()> rest);

    void DEMO_OK_INT(const Transport &t, bool byPhoton);

private:
    std::array<int, 7> N{};
    std::function<void()> rest;
};
