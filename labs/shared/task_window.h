// The window of the labs with task files before their task is known: heading, counter, legends. Those of BREMSSTRAHLUNG
// and FLUX have a tiled background and framed fields, those of BARRIER and PHANTOM are plain.
#pragma once
#include "physics/transport.h"
#include "shell/counter.h"

struct TaskWindow {
    LabScreen screen;
    std::filesystem::path picture;
    int width, height; // of the picture
    struct Heading {
        int colour, x, y;
    };
    const char *heading;
    Heading shadow, top;
    int labels, time; // colours of the labels, and of those beside the time
    int light, dark;  // edges of the field for the number of histories
    int frame;        // of the status line
};
void openTaskWindow(LabWindow &window, const TaskWindow &look, Log &log);
/// Names beside their labels; the title of the task below them.
void showTask(const LabWindow &window, int colour, const std::string &constants, const std::string &title);
/// Into the legend of the least energies.
void showCutoffs(const Transport &t);
inline constexpr CounterFields taskCounter{.NIST{125, 6, 100, 16}, .minutes{44, 13, 32, 17}, .seconds{106, 13, 24, 17}};

struct PlainWindow {
    LabScreen screen;
    const char *heading;
    TaskWindow::Heading shadow, top;
    int time;   // colour of the labels beside the time
    int status; // the status line stands so many pixels above the window's end
};
void openPlainWindow(LabWindow &window, const PlainWindow &look, Log &log);
void showPlainCutoffs(const Transport &t);
