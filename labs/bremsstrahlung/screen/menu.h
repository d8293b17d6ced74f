// The menu commands of the BREMSSTRAHLUNG lab.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void BREMSSTR_START(Workstation &w);
extern const std::vector<ui::Template> bremsstrahlungDialogs;
extern const Member bremsstrahlungMember;
