// The tools of the UTILITY menu, from the choice of a file to its results.
#pragma once
#include "labs/shared/task_dialogs.h"

class Tool;
struct Workstation;

/// In which all of them have their file chosen.
inline constexpr FileDialog toolFileDialog{195, 1303, 1304};

void UTIL_1(Tool &tool);
void HIST(Tool &tool);
void SPECTRUM(Workstation &w); // until its EXIT
