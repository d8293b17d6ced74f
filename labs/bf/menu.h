// What the menu bar calls of the BF lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void FN_START(Workstation &w);
extern const std::vector<ui::Template> bfDialogs;
extern const Member bfMember;

/// Codes of the Change items, as the menu gives them to RunFrame::change.
enum BfChange { CH_TOCHN = -1, CH_MDG = -2 };
