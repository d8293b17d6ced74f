// The graphics window that all labs draw in: its set-up, palette and fonts, and the words that place texts in it.
#pragma once
#include <array>
#include <cstdint>
#include <filesystem>
#include <vector>

class Log;

/// Option strings of the fonts that the labs use.
namespace font {
inline constexpr const char *text = "t'Courier New Cyr'h18w10";  // the cells of entry fields are made for it
inline constexpr const char *closer = "t'Courier New Cyr'h18w9"; // what a window begins with
inline constexpr const char *narrow = "t'Courier New Cyr'h18w8";
inline constexpr const char *small = "t'Courier New Cyr'h16w8"; // exponents, remarks
inline constexpr const char *heading = "t'Arial Cyr'h16w8e";
} // namespace font

struct Box {
    int x, y, width, height;
};

/// Words of the lab window. The shell sets them when it opens the window and a lab when it sets it up.
struct LabWindow {
    int WindowSizeX = 1272, WindowSizeY = 943; // pixels, from the frame's size
    int nxp = 1271, nyp = 942;                 // last pixel column and row
    int ngxt = 8, ngyt = 18;                   // width of a text cell, height of a text line
    int CHILD_H = 58;                          // text rows of the whole window
    int nrt = 2, lrow = 51, lgrow = 918;       // a text row at the top, one near the bottom, and its pixel row
    Box MSG_BOX{10, 893, 970, 20};             // the lab's status line; entry fields and questions stand on its y
    std::uint32_t BK_RGB = 0;                  // background of the lab: cleared fields are filled with it
    std::array<std::uint32_t, 256> PALETTE{};
};

/// Size of the lab window for a frame of this size: 1272 x 943 at most, and always of that shape where it is lower.
struct WindowSize {
    int x, y;
};
WindowSize labWindowSize(int frameX, int frameY);

/// Opens a fresh window, minimised: at start-up, and when the user has the last run's window cleared.
void SET_WIND_1(LabWindow &window, Log &log);
/// The font with which a lab window begins.
void SET_FONT(Log &log);
/// The program's colours: 0 to 199 are fixed, 200 to 255 are drawn anew at every call.
void SET_PAL(LabWindow &window);
/// Shows the palette as swatches and leaves it in the current folder: pal.tab, pal.bmp.
void PALVIEW(const LabWindow &window, Log &log);

/// How a lab dresses the window for its run.
struct LabScreen {
    const char *routine; // named in the log: "ZRN2_SET_WIND"
    const char *title;
    int background;            // palette entry
    int columns = 0, rows = 0; // text grid, where the lab wants its own
};
/// Title, size, palette and background; then the window is empty, in front, and the whole of it is the viewport.
void SET_WIND(LabWindow &window, const LabScreen &screen, Log &log);

/// Where tiles of this size begin; the last one ends at the window's edge.
std::vector<int> tileStarts(int window, int tile);
/// Covers the window with copies of a picture. False if there is none; the log tells.
bool coverWindow(const LabWindow &window, const std::filesystem::path &picture, int width, int height, Log &log);
