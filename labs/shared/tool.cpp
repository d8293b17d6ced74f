/*
 * Keeps a tool alive between calculations. Buttons only leave requests in w.run; the tool's own
 * thread meets them as ui::Stopped in run(), which starts anew or lets the exception out.
 * addButtons() must come before run(), which waits on the strip.
 */
#include "labs/shared/tool.h"
#include "platform/files/stop.h"
#include "platform/input.h"
#include "platform/program.h"
#include <utility>

Tool::~Tool() { ui::onClick({}); }

void Tool::addButtons(const std::function<void()> &own) {
    buttons = std::make_shared<ButtonStrip>(w.run, member);
    int last = w.window.nyp;
    // They only leave a request: the tool's thread leaves its own waits.
    auto add = [this](const BUTTON &button, const char *label, std::size_t number,
                      void (RunFrame::*request)(const Member &)) {
        // The strip is captured as a plain pointer: a shared one, kept in the strip's own button,
        // would keep the strip alive for ever.
        auto act = [&run = w.run, &member = member, strip = buttons.get(), label, number, request] {
            strip->flash(number, label, 150);
            (run.*request)(member);
        };
        buttons->add(button, label, act, true);
    };
    add({35, last - 40, 60, 18, 118, 12, 13}, "EXIT", 0, &RunFrame::stop);
    add({20, last - 70, 90, 18, 118, 9, 12}, "New Calc", 1, &RunFrame::restart);
    if (own) own();
    ButtonStrip::listen(buttons);
}

void Tool::run(const std::function<void()> &calculation) {
    for (bool calculate = true;;) {
        try {
            // The flag is cleared before the calculation starts, so a LabStop leads to waiting,
            // not to the same failure again.
            if (std::exchange(calculate, false)) calculation();
            buttons->wait();
        } catch (const LabStop &trouble) {
            w.log.line(trouble.what());
            ui::messageBox(trouble.what(), " ORVANT");
        } catch (const ui::Stopped &) {
            if (w.run.wanted() != RunFrame::again) throw;
            w.run.changed();
            calculate = true;
        }
    }
}
