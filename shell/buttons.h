// Push buttons and framed boxes, drawn into the lab window.
#pragma once
#include "shell/run.h"
#include "shell/window.h"
#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

struct BUTTON {
    int x, y, width, height;
    int face;           // palette entries
    int label1, label2; // label at rest, label while it is pressed
};
void BUTTONINIT(const BUTTON &button, const std::string &label = "");       // draws it raised
bool BUTTONHIT(const BUTTON &button, int x, int y);                         // 3 pixels above and below belong to it
void BUTTONPRESS(const BUTTON &button, int state);                          // 0 raised, 1 pressed
void BUTTONWORD(const BUTTON &button, int state, const std::string &label); // 1 at rest, 2 pressed

/// A box with a bevel around it: track views, legends, value fields.
struct KNOP_FRAME {
    int x1, y1, x2, y2; // the face
    int width;          // of the bevel
    int face = 15, light = 155, dark = 140, corner = 30;
};
void KNOP(const KNOP_FRAME &frame);

/// The buttons of a lab's window. While the lab runs, a click is kept and the lab's thread performs it between
/// histories; after the run it is performed at once. The window holds the lab's state for that, until it is closed or
/// the next lab takes it:
///
///     auto lab = std::make_shared<Barrier>(...);
///     lab->buttons.add({20, 290, 100, 20, 191, 9, 12}, "FIGURE", [&lab = *lab] { lab.switchView(); });
///     lab->buttons.listen({lab, &lab->buttons});
class ButtonStrip {
public:
    ButtonStrip(const RunFrame &frame, const Member &lab)
        : frame(frame)
        , lab(lab) {}

    /// Draws it, too. A button that acts `atOnce` does so while the lab is busy: only for requests, as EXIT is one.
    void add(const BUTTON &button, const std::string &label, std::function<void()> action, bool atOnce = false);
    /// A part of the window, such as a graph, whose clicks ask for something, too: at which pixel?
    void addArea(const Box &area, std::function<void(int x, int y)> action);
    std::size_t size() const { return entries.size(); }
    const std::string &label(std::size_t number) const { return entries.at(number).label; }
    /// The look of a click: pressed for a moment, then raised with its new label.
    void flash(std::size_t number, const std::string &newLabel, int ms = 125);
    /// A button that steps through captions: from `state` to the next one that is allowed, or round to itself. Returns
    /// the state that it then shows.
    int cycle(std::size_t number, int state, std::span<const char *const> captions,
              const std::function<bool(int)> &allowed = {}, int ms = 125);

    static void listen(std::shared_ptr<ButtonStrip> strip);
    /// For the history loop, between histories: performs the first click that waits. True when there was one.
    bool perform();
    bool waiting() const { return pending > 0; }
    void wait();   // for a lab that has nothing else to do: performs the next click
    void forget(); // clicks that came too early: they are not performed

private:
    struct Entry {
        BUTTON button;
        std::string label;
        std::function<void()> action;
        bool atOnce;
    };
    void click(int x, int y);
    static void write(const Entry &entry, int state);

    const RunFrame &frame;
    const Member &lab;
    std::vector<Entry> entries;
    struct Clicked {
        std::size_t entry;
        int x, y;
    };
    std::mutex mutex;
    std::deque<Clicked> clicks; // none is lost while the lab is busy
    std::atomic<int> pending = 0;
    int clickX = 0, clickY = 0; // of the one that is performed
};
