// Typing in the lab window: fields of 10-pixel cells with "_" as the cursor. Backspace takes back, Enter ends (not on
// an empty field), Esc gives up: then there is no value.
#pragma once
#include "shell/window.h"
#include <filesystem>
#include <optional>
#include <string>

/// A real number of at most `most` characters, digits and one point (or comma). It is rounded to single precision.
std::optional<double> WRZ(const LabWindow &window, int colour, int x, int y, int most);
/// A whole number of at most `most` digits (1 to 3).
std::optional<int> NUMEL(const LabWindow &window, int colour, int x, int y, int most);
/// A word of at most `most` characters from "0" to "z".
std::optional<std::string> WWOD_TEXT(const LabWindow &window, int colour, int x, int y, int most);

/// Waits for one of these letters, whatever their case, and returns it as it stands in `letters`.
char askKey(const std::string &letters);
/// The same in the status line: askYesNo(window, 12, "Y / N ?").
bool askYesNo(const LabWindow &window, int colour, const std::string &question);
/// For "Change .. ?  Y / N ?": one key. Y changes, any other key keeps what is there.
bool askChange(const LabWindow &window, int colour, const std::string &question);

/// A name for a file: letters, digits and underscores.
std::optional<std::string> typeName(const LabWindow &window, int colour, int x, int y, int most);
/// Asks a name in the status line and saves that part of the window in the folder as NAME.bmp; returns the name. Esc
/// saves nothing.
std::optional<std::string> NAMEF(const LabWindow &window, const std::filesystem::path &folder, int x1, int y1, int x2,
                                 int y2);

/// The next key: a character, 13 Enter, 27 Esc, 8 Backspace.
int INKEY();
/// The same with the second code of an arrow key, whose first one is 224.
struct Key {
    int KEY_CODE, KEY_CODE2;
    static constexpr int escape = 27;                               // KEY_CODE
    static constexpr int up = 72, left = 75, right = 77, down = 80; // KEY_CODE2
};
Key INKEY_1();
inline Key INKEY_2() { return INKEY_1(); }
