// Texts in the lab window: free texts at the drawing position, and the text layer in rows and columns.
#pragma once
#include <string>

namespace ui {

/// Font by its option string: t'face' hHEIGHT wWIDTH in pixels, e bold, i italic, u underlined, as in
/// "t'Courier New Cyr'h18w10e". Characters of Courier advance exactly by the width.
bool setFont(const std::string &options);
struct FontInfo {
    int type, ascent, pixelWidth, pixelHeight, averageWidth;
    std::string file, face;
};
FontInfo fontInfo();

int textWidth(const std::string &text);
/// Draws from the position (its upper left corner) and moves the position behind the text. The background stays.
void outText(const std::string &text);
void setTextRotation(int tenths); // tenths of a degree, counter-clockwise: 900 reads upwards

// The text layer: cells of the window's grid, counted from 1. A text covers what was in its cells.
void setTextColour(int index);
void setTextPosition(int row, int column);
void outCells(const std::string &text);
void scrollText(int rows); // the window's content goes up by so many rows

} // namespace ui
