// Texts and pictures that the menus show: help, task files, tables, questions, tasks.
#pragma once
#include <functional>
#include <string>

struct Workstation;

/// The menu routine of that name: viewer(w, "DEMO_HELP"). A new text needs one row in viewers.cpp and its file.
std::function<void()> viewer(const Workstation &w, const std::string &name);
