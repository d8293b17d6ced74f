#include "shell/run.h"
#include "platform/dialog.h"
#include "platform/files/stop.h"
#include "platform/graphics.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/window.h"
#include "shell/entry.h"
#include "shell/member.h"
#include "shell/texts.h"
#include "shell/workstation.h"
#include <algorithm>
#include <chrono>
#include <system_error>

/// Why a start is refused while something runs.
static std::string refusal(const Member &member, bool runsItself) {
    if (member.refusal) return member.refusal;
    if (!runsItself) return " ОДИН ИЗ РЕЖИМОВ ПРОГРАММЫ ORVANT УЖЕ ЗАПУЩЕН. СНАЧАЛА ОСТАНОВИ ЕГО!";
    if (member.running) return member.running;
    std::string name = member.name;
    return " РЕЖИМ \"" + name + "\" УЖЕ ЗАПУЩЕН. ОСТАНОВКА -> Stop " + name;
}

static void logLine(Log &log, const char *text) {
    if (text) log.line(text);
}

void RunFrame::start(const Member &member, Body body) {
    using Clock = std::chrono::steady_clock;
    const auto patience = Clock::now() + std::chrono::seconds(5); // for a lab that still writes its last results
    while (current && (over || wanted() == stopping) && Clock::now() < patience) ui::sleepMs(10);
    if (const Member *now = current) {
        const bool runsItself = now == &member && (wanted() >= 0 || member.runsOn); // and has no Change to meet
        ui::messageBox(refusal(member, runsItself), std::string(" ОШИБКА ЗАПУСКА ") + member.name);
        logLine(w.log, member.refused);
        if (member.refusedWords) w.log.line(member.refusedWords, member.ARG_1, THREAD_1, THREAD_1);
        return;
    }
    if (ui::Dialog(member.dialog).run() != ui::Dialog::yes) return logLine(w.log, member.declined);

    ui::resume();
    leave = true; // an earlier run that still asks whether to clear its window gets N
    ui::wake();
    alive.wait(true);

    if (member.after != Member::nothing) ui::onClick({}); // the last lab's buttons, and what they held
    logLine(w.log, member.started);
    alive = true, leave = false, current = &member, ++THREAD_1;
    try {
        ui::startThread([this, &member, body] { run(member, body); },
                        [this] { return leave || (current && wanted() > 0); });
    } catch (const std::system_error &error) {
        letOthersStart();
        alive = false;
        w.log.line("*** Нить не создана:", error.what());
        ui::messageBox(std::string(" Нить не создана: ") + error.what(), std::string(" ОШИБКА ЗАПУСКА ") + member.name);
    }
}

void RunFrame::stop(const Member &member) { ask(member, stopping); }

void RunFrame::change(const Member &member, int code) { ask(member, code); }

void RunFrame::restart(const Member &member) { ask(member, again); }

void RunFrame::ask(const Member &member, int code) {
    if (runs(member)) ui::resume(); // it answers at once
    {
        std::lock_guard lock(mutex);
        if (!runs(member) || request == stopping) return;
        if (code < 0 && request != 0)
            next = code;
        else
            request = code;
    }
    ui::wake();
}

bool RunFrame::leaves() {
    const Member *now = current;
    if (now && !now->awaited) return true;
    leave = true;
    if (now)
        stop(*now);
    else
        ui::resume(); // one that only asks its last question may be held by a pause
    ui::wake();
    return !alive;
}

void RunFrame::changed() {
    std::lock_guard lock(mutex);
    if (request != stopping) request = next;
    next = 0;
}

void RunFrame::pause(int ms) const {
    ui::sleepMs(ms);
    if (wanted() > 0) throw ui::Stopped{};
}

void RunFrame::letOthersStart() {
    {
        std::lock_guard lock(mutex);
        current = nullptr, request = next = 0, over = false;
    }
    ui::recallClick(); // one that came after the lab had looked for the last time
}

/// Root of a lab's thread.
void RunFrame::run(const Member &member, Body body) {
    struct Gone { // also when the program ends under the lab
        std::atomic<bool> &alive;
        ~Gone() {
            alive = false;
            alive.notify_all();
        }
    } gone{alive};

    logLine(w.log, member.thread);
    if (member.words) w.log.line(member.words, member.ARG_1, THREAD_1, THREAD_1);
    w.log.line(member.entered);
    bool begun = false;
    reporting(member, [&] {
        if (member.log) {
            const std::filesystem::path file = w.paths.*member.folder / member.log;
            member.results ? w.log.prepare(file) : w.log.open(file);
            if (member.opened) w.log.line(member.opened, file.string());
        }
        ui::clearKeys(); // what was typed before is no answer
        begun = true;
        body(w);
    });
    over = true;
    giveLogBack(member);
    letOthersStart();
    if (!begun) return;
    if (member.after == Member::asks) askToClear(member);
    if (member.after == Member::freshWindow) clearWindow();
}

/// A Stop ends quietly what waits for the user; whatever else ends the work is told.
void RunFrame::reporting(const Member &member, const std::function<void()> &work) {
    try {
        work();
    } catch (const ui::Stopped &) {
    } catch (const std::exception &error) {
        std::string text = error.what();
        if (text.empty()) return; // the lab has told it itself
        w.log.line(text);
        const auto *stop = dynamic_cast<const LabStop *>(&error);
        ui::messageBox(text, stop && !stop->caption.empty() ? stop->caption : member.name);
    }
}

void RunFrame::askForRoom(bool others) const {
    if (w.log.sound() && !others) return;
    ui::messageBox("На диске нет места, и часть результатов ещё не записана.\rОсвободите место и нажмите OK.",
                   " ORVANT");
    if (!w.log.sound()) w.log.line(" "); // tries once more to write what waits
}

void RunFrame::giveLogBack(const Member &member) {
    if (member.closed) w.log.line(member.closed, 0, 0, THREAD_1);
    w.log.line(member.left);
    if (!member.log) return;
    std::string entered = member.entered;
    w.log.line(entered.substr(0, entered.find(')')) + ") Закрыли файл результатов");
    askForRoom();
    reporting(member, [&] { w.log.append(runLog); });
}

void RunFrame::showQuestion(const Member &member) const {
    if (member.questionX)
        MESSAG_1(w.window, member.colour, member.questionX, w.window.MSG_BOX.y, member.question);
    else
        MESSAGE(w.window, member.colour, member.question);
}

void RunFrame::askAgain(bool inPlace) const {
    const Box &box = w.window.MSG_BOX;
    std::lock_guard lock(mutex);
    if (!asking) return;
    if (inPlace) return showQuestion(*asking);
    const ui::Picture line = ui::getImage(box.x, box.y, box.x + box.width - 1, box.y + box.height - 1);
    if (std::ranges::adjacent_find(line.pixels, std::not_equal_to()) == line.pixels.end()) showQuestion(*asking);
}

void RunFrame::askToClear(const Member &member) {
    bool clear = false;
    auto waits = [&](const Member *whose) {
        std::lock_guard lock(mutex);
        asking = whose;
    };
    ui::clearKeys(); // what was typed during the run is no answer
    reporting(member, [&] {
        showQuestion(member);
        waits(&member);
        clear = askKey("YN") == 'Y';
    });
    waits(nullptr);
    if (!clear) {
        logLine(w.log, member.kept);
        return MESSAGE(w.window, 15, " ");
    }
    if (member.cleared) { // CONST draws no random numbers
        w.log.line(member.cleared);
        w.random.reset();
        w.log.line("*** Удалили stream", member.streamStatus, 0);
        w.log.line("*** Удалили stream_mt", member.streamStatus, 0);
        logLine(w.log, member.windowGone);
    }
    clearWindow();
}

void RunFrame::clearWindow() {
    ui::closeWindow();
    SET_WIND_1(w.window, w.log);
}
