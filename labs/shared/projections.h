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
