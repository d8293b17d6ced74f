// The menu commands of the ALBEDO lab.
#pragma once
#include "platform/template.h"

struct Workstation;

void ALB_START(Workstation &w);
extern const std::vector<ui::Template> albedoDialogs;
