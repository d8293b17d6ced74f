// Keys and mouse clicks of the lab window. A key belongs to the command that runs when it is typed, else to the lab;
// the lab also gets what a command has left.
#pragma once
#include <functional>
#include <optional>

namespace ui {

/// Waits for a key: its character, 13 Enter, 27 Esc, 8 Backspace. Arrows give 224, then 72 up, 75 left, 77 right,
/// 80 down. Russian letters count as the Latin letter on the same key.
int readKey();
void clearKeys(); // before a question whose answer must not come from keys typed earlier

struct Click {
    int x, y, keyState; // keyState: 1 left button, 4 Shift, 8 Ctrl
};
/// `handler` runs in the command thread for each press of the left button. A click may wait for the one before it;
/// during other commands clicks are dropped.
void onClick(std::function<void(Click)> handler);
/// Waits for a click; it does not go to the handler, if there is one. None when the lab has waited enough: that is
/// looked at on every wake().
std::optional<Click> waitClick(const std::function<bool()> &enough = {});
/// A click that the lab should have performed still waits: the handler gets another one, beside everything, to meet it.
void recallClick();

} // namespace ui
