// The window that the UTILITY tools share: a picture in tiles behind everything, and a white message line.
#pragma once
#include "shell/workstation.h"

struct UtilityScreen {
    const char *title;
    const char *picture; // in the install folder
    int width, height;   // of the picture
    Box message;
};
void UTIL_SET_WIND(Workstation &w, const UtilityScreen &screen);
