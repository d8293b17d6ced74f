// What the menu bar calls of the DEMO lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void DEMO_START(Workstation &w);
extern const std::vector<ui::Template> demoDialogs;
extern const Member demoMember;

/// Codes of the Change items, as the menu gives them to RunFrame::change.
enum DemoChange {
    CH_PART = -1,
    CH_ENER = -2,
    CH_SUBS = -3,
    CH_ANGL = -4,
    CH_ZMAX = -5,
    CH_GEOM = -6,
    CH_RMAX = -7,
    CH_XYZ0 = -8,
    CH_EFIELD = -9,
    CH_BFIELD = -10
};
