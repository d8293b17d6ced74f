// The menu commands of the PHANTOM lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void PHANTOM_START(Workstation &w);
extern const std::vector<ui::Template> phantomDialogs;
extern const Member phantomMember;
