// The user chooses by key how the track view looks at the geometry.
#pragma once
#include "labs/shared/track_view.h"
#include "shell/window.h"
#include <functional>

struct ProjectionQuestion {
    struct Text {
        int colour;
        const char *text;
    };
    const char *keys; // of the projections: "123"
    Text choose;
    Text keep; // after Esc; the projection's number follows
    Text accept;
};

/// `show` draws the view whenever another projection is looked at; the user accepts it, or keeps the one that was
/// there.
void chooseProjection(const LabWindow &window, TrackPane &pane, const ProjectionQuestion &question,
                      const std::function<void()> &show);

/// Projections 3 and 4 can be turned by arrow keys until Esc.
void ZRN2_G34_CH(const LabWindow &window, TrackPane &pane, const std::function<void()> &show);

/// The user goes through the substances of a figure and gives them other colours: + and - change one, Y takes it over.
struct ColourChoice {
    int number, swatch, end;               // x of the colour's number and of its swatch in the status line
    int ink;                               // of the number
    std::function<int &()> colour;         // of the substance that is asked about
    std::function<void()> show;            // writes which one it is
    std::function<bool(int arrow)> choose; // another one; false when it stays
    std::function<void()> redraw;          // the figure in its new colours
};
void chooseColours(const LabWindow &window, const ColourChoice &choice);
