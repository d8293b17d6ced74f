// The tools of the UTILITY menu, from the choice of a file to its results.
#pragma once

class Tool;
struct Workstation;

void UTIL_1(Tool &tool);
void HIST(Tool &tool);
void SPECTRUM(Workstation &w); // until its EXIT
