// What the menu bar calls of the ALBEDO lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void ALB_START(Workstation &w);
/// Asks for a parameter anew. While the questions of an earlier Change are open, another one is ignored.
void ALB_CHANGE(Workstation &w, int code);
extern const std::vector<ui::Template> albedoDialogs;
extern const Member albedoMember;

/// Codes of the Change items. The first six begin a new calculation.
enum AlbedoChange {
    ALB_CH_PART = -1,
    ALB_CH_ENER = -2,
    ALB_CH_ANGL = -3,
    ALB_CH_EMAX_PART = -4,
    ALB_CH_ZMAX = -5,
    ALB_CH_SUBST = -6,
    ALB_CH_TIPSP = -7,
    ALB_CH_EMAXSP = -8,
    ALB_CH_SCALEYSP = -9
};
