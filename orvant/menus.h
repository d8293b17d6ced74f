#pragma once
#include "platform/program.h"

struct Workstation;

/// The menu bar. A new lab takes the place of its "not built yet" rows here.
std::vector<ui::MenuItem> menus(Workstation &w);
