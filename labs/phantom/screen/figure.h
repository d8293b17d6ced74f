// The phantom as the track view shows it behind the tracks: every zone in the colour of its substance, with its body.
#pragma once
#include "labs/phantom/zones/rotation.h"
#include "labs/shared/track_view.h"

/// Draws it in the projection of the pane (PHAN_XYZ_FIGURE); projection XY shows zone NZCZ alone.
void drawPhantom(const Phantom &phantom, const Rotation &rotation, const TrackPane &pane, int NZCZ);
