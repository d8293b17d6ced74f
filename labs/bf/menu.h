// The menu commands of the BF lab.
#pragma once
#include "platform/template.h"

struct Workstation;

void FN_START(Workstation &w);
extern const std::vector<ui::Template> bfDialogs;
