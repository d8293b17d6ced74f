#include "shell/run.h"
#include "platform/dialog.h"
#include "platform/files/stop.h"
#include "platform/graphics.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/window.h"
#include "shell/entry.h"
#include "shell/members.h"
#include "shell/texts.h"
#include "shell/workstation.h"
#include <algorithm>
#include <chrono>
#include <system_error>

/// Why a start is refused while something runs.
static std::string refusal(const MemberTexts &texts, Member running) {
    if (texts.refusal) return texts.refusal;
    if (running != texts.member) return " ОДИН ИЗ РЕЖИМОВ ПРОГРАММЫ ORVANT УЖЕ ЗАПУЩЕН. СНАЧАЛА ОСТАНОВИ ЕГО!";
    if (texts.running) return texts.running;
    std::string name = texts.name;
    return " РЕЖИМ \"" + name + "\" УЖЕ ЗАПУЩЕН. ОСТАНОВКА -> Stop " + name;
}

static void logLine(Log &log, const char *text) {
    if (text) log.line(text);
}

void RunFrame::start(Member next, Body body) {
    const MemberTexts &texts = textsOf(next);
    using Clock = std::chrono::steady_clock;
    const auto patience = Clock::now() + std::chrono::seconds(5); // for a lab that still writes its last results
    while (current != Member::none && (over || wanted() == stopping) && Clock::now() < patience) ui::sleepMs(10);
    if (Member now = current; now != Member::none) {
        // A lab that has a Change to meet is not "running" for its own Start; BF meets its Changes while it runs.
        const bool changes = wanted() < 0 && now != Member::BF;
        ui::messageBox(refusal(texts, changes ? Member::none : now), std::string(" ОШИБКА ЗАПУСКА ") + texts.name);
        logLine(w.log, texts.refused);
        if (texts.refusedWords) w.log.line(texts.refusedWords, texts.ARG_1, THREAD_1, THREAD_1);
        return;
    }
    if (ui::Dialog(texts.dialog).run() != ui::Dialog::yes) return logLine(w.log, texts.declined);

    ui::resume();
    leave = true; // an earlier run that still asks whether to clear its window gets N
    ui::wake();
    alive.wait(true);

    if (texts.after != MemberTexts::nothing) ui::onClick({}); // the last lab's buttons, and what they held
    logLine(w.log, texts.started);
    alive = true, leave = false, current = next, ++THREAD_1;
    try {
        ui::startThread([this, &texts, body] { run(texts, body); },
                        [this] { return leave || (current != Member::none && wanted() > 0); });
    } catch (const std::system_error &error) {
        letOthersStart();
        alive = false;
        w.log.line("*** Нить не создана:", error.what());
        ui::messageBox(std::string(" Нить не создана: ") + error.what(), std::string(" ОШИБКА ЗАПУСКА ") + texts.name);
    }
}

void RunFrame::stop(Member lab) { ask(lab, stopping); }

void RunFrame::change(Member lab, int code) { ask(lab, code); }

void RunFrame::restart(Member lab) { ask(lab, again); }

void RunFrame::ask(Member lab, int code) {
    if (current == lab) ui::resume(); // it answers at once
    {
        std::lock_guard lock(mutex);
        if (current != lab || request == stopping) return;
        if (code < 0 && request != 0)
            next = code;
        else
            request = code;
    }
    ui::wake();
}

bool RunFrame::leaves() {
    const Member lab = current;
    if (lab == Member::CONST || (lab != Member::none && textsOf(lab).after == MemberTexts::nothing)) return true;
    leave = true;
    stop(lab);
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
        current = Member::none, request = next = 0, over = false;
    }
    ui::recallClick(); // one that came after the lab had looked for the last time
}

/// Root of a lab's thread.
void RunFrame::run(const MemberTexts &texts, Body body) {
    struct Gone { // also when the program ends under the lab
        std::atomic<bool> &alive;
        ~Gone() {
            alive = false;
            alive.notify_all();
        }
    } gone{alive};

    logLine(w.log, texts.thread);
    if (texts.words) w.log.line(texts.words, texts.ARG_1, THREAD_1, THREAD_1);
    w.log.line(texts.entered);
    bool begun = false;
    reporting(texts, [&] {
        if (texts.log) {
            const std::filesystem::path file = w.paths.*texts.folder / texts.log;
            texts.results ? w.log.prepare(file) : w.log.open(file);
            if (texts.opened) w.log.line(texts.opened, file.string());
        }
        ui::clearKeys(); // what was typed before is no answer
        begun = true;
        body(w);
    });
    over = true;
    giveLogBack(texts);
    letOthersStart();
    if (!begun) return;
    if (texts.after == MemberTexts::asks) askToClear(texts);
    if (texts.after == MemberTexts::freshWindow) clearWindow();
}

/// A Stop ends quietly what waits for the user; whatever else ends the work is told.
void RunFrame::reporting(const MemberTexts &texts, const std::function<void()> &work) {
    try {
        work();
    } catch (const ui::Stopped &) {
    } catch (const std::exception &error) {
        std::string text = error.what();
        if (text.empty()) return; // the lab has told it itself
        w.log.line(text);
        const auto *stop = dynamic_cast<const LabStop *>(&error);
        ui::messageBox(text, stop && !stop->caption.empty() ? stop->caption : texts.name);
    }
}

void RunFrame::giveLogBack(const MemberTexts &texts) {
    if (texts.closed) w.log.line(texts.closed, 0, 0, THREAD_1);
    w.log.line(texts.left);
    if (!texts.log) return;
    std::string entered = texts.entered;
    w.log.line(entered.substr(0, entered.find(')')) + ") Закрыли файл результатов");
    reporting(texts, [&] { w.log.append(runLog); });
}

void RunFrame::showQuestion(const MemberTexts &texts) const {
    if (texts.questionX)
        MESSAG_1(w.window, texts.colour, texts.questionX, w.window.MSG_BOX.y, texts.question);
    else
        MESSAGE(w.window, texts.colour, texts.question);
}

void RunFrame::askAgain() const {
    const Box &box = w.window.MSG_BOX;
    std::lock_guard lock(mutex);
    if (!asking) return;
    const ui::Picture line = ui::getImage(box.x, box.y, box.x + box.width - 1, box.y + box.height - 1);
    if (std::ranges::adjacent_find(line.pixels, std::not_equal_to()) == line.pixels.end()) showQuestion(*asking);
}

void RunFrame::askToClear(const MemberTexts &texts) {
    bool clear = false;
    auto waits = [&](const MemberTexts *whose) {
        std::lock_guard lock(mutex);
        asking = whose;
    };
    ui::clearKeys(); // what was typed during the run is no answer
    reporting(texts, [&] {
        showQuestion(texts);
        waits(&texts);
        clear = askKey("YN") == 'Y';
    });
    waits(nullptr);
    if (!clear) {
        logLine(w.log, texts.kept);
        return MESSAGE(w.window, 15, " ");
    }
    if (texts.cleared) { // CONST draws no random numbers
        w.log.line(texts.cleared);
        w.random.reset();
        w.log.line("*** Удалили stream", texts.streamStatus, 0);
        w.log.line("*** Удалили stream_mt", texts.streamStatus, 0);
        logLine(w.log, texts.windowGone);
    }
    clearWindow();
}

void RunFrame::clearWindow() {
    ui::closeWindow();
    SET_WIND_1(w.window, w.log);
}
