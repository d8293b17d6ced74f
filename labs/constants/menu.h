// What the menu bar calls of the CONST lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void CONST_START(Workstation &w);
extern const std::vector<ui::Template> constDialogs;
extern const Member constMember;
