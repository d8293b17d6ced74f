// The menu commands of the FLUX lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void FLUX_START(Workstation &w);
extern const std::vector<ui::Template> fluxDialogs;
extern const Member fluxMember;
