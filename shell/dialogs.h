// Dialogs of the shell, to be made known before the program runs.
#pragma once
#include "platform/template.h"

std::vector<ui::Template> viewerDialogs(); // of every text and picture that the menus show
extern const std::vector<ui::Template> startPointDialogs, launcherDialogs;
