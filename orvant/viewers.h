// Texts and pictures that the menus show: help, task files, tables, questions, tasks.
#pragma once
#include "platform/template.h"
#include <functional>

struct Workstation;

/// The menu routine of that name: viewer(w, "DEMO_HELP"). A new text needs one row in viewers.cpp and its file.
std::function<void()> viewer(const Workstation &w, const std::string &name);
std::vector<ui::Template> viewerDialogs();
