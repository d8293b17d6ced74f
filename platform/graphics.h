// Drawing in the lab window, from any thread. These calls never wait and never throw.
// Colour, position, font, line style, viewport and world belong to the window; a command draws with its own copy of
// them, so that it cannot change a running lab's.
#pragma once
#include <array>
#include <cstdint>
#include <filesystem>
#include <vector>

namespace ui {

/// While it lives nobody else draws. Put calls that belong together into one; never wait inside.
struct Batch {
    Batch();
    ~Batch();
    Batch(const Batch &) = delete;
    Batch &operator=(const Batch &) = delete;
};

// Colours are palette indices, or red + 256 green + 65536 blue.
uint32_t rgb(int red, int green, int blue);
void setPalette(const std::array<uint32_t, 256> &colours); // pixels that are drawn keep their colour
int setColour(int index);                                  // returns the one before
int colour();
void setColourRgb(uint32_t rgb);
void setBackgroundRgb(uint32_t rgb);
void clearScreen(); // fills the whole window with the background colour

void setLineStyle(uint16_t mask);                          // one bit a pixel: 0xFFFF solid, 0xFF00 dashed
void setViewport(int x1, int y1, int x2, int y2);          // clips, and moves the origin to its upper left corner
void setWorld(double x1, double y1, double x2, double y2); // fills the viewport; y points upwards

struct Point {
    int x, y;
};
void moveTo(int x, int y);
void lineTo(int x, int y);                                 // the end point is drawn
void rectangle(bool fill, int x1, int y1, int x2, int y2); // corners belong to it
void ellipse(bool fill, int x1, int y1, int x2, int y2);   // the largest one in that rectangle
void polygon(bool fill, const std::vector<Point> &corners);
int pixelIndex(int x, int y); // the first palette index of that colour, -1 if it has none
uint32_t pixel(int x, int y);

// The same in world coordinates.
struct WorldPoint {
    double x, y;
};
void moveToW(double x, double y);
void lineToW(double x, double y);
void rectangleW(bool fill, double x1, double y1, double x2, double y2);
void ellipseW(bool fill, double x1, double y1, double x2, double y2);
void polygonW(bool fill, const std::vector<WorldPoint> &corners);

struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels{};
};
Picture getImage(int x1, int y1, int x2, int y2);
void putImage(int x, int y, const Picture &picture);
bool saveImage(const std::filesystem::path &bmp, int x1, int y1, int x2, int y2);
bool loadImage(const std::filesystem::path &bmp, int x, int y);

} // namespace ui
