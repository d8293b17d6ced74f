// The menu commands of the BARRIER lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void ZRN2_START(Workstation &w);
extern const std::vector<ui::Template> barrierDialogs;
extern const Member barrierMember;
