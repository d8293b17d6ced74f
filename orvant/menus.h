#pragma once
#include "platform/program.h"

struct Workstation;

/// The menu bar.
std::vector<ui::MenuItem> menus(Workstation &w);
