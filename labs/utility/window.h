// The window that the UTILITY tools share: a picture in tiles behind everything, and a white message line.
#pragma once
#include "shell/workstation.h"
#include <vector>

struct UtilityScreen {
    const char *title;
    const char *picture; // in the install folder
    int width, height;   // of the picture
    Box message;
};
void UTIL_SET_WIND(Workstation &w, const UtilityScreen &screen);

/// Where tiles of this size begin; the last one ends at the window's edge.
std::vector<int> tileStarts(int window, int tile);
