#include "shell/start.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "platform/window.h"
#include "shell/workstation.h"

static const char *const about = "ВЕЛМОРА (ВМ/Orvant)\r"
                                 "                    Версия 9.8\r"
                                 "\r"
                                 "Моделирование переноса излучений методом Монте-Карло\r"
                                 "и расчёт защиты для учебных лабораторий";

static const char *const welcome = " Начать  работу -> Help -> Help ORVANT\r"
                                   "О работе с каждой программой см. Help\r"
                                   "\r"
                                   "         Дисплей формата 3/4\r"
                                   "         графический режим\r"
                                   "         не менее 1280*1024\r"
                                   "         High Color (16 бит)";

/// Without its log and its folders the program can't work.
[[noreturn]] static void giveUp(const std::string &text, const std::string &caption) {
    ui::messageBox(text, caption);
    ui::stopProgram(text);
}

static void sizeWindow(Workstation &w) {
    constexpr ui::Size frame = {1280, 1024}; // the lab window is drawn for this one and shown to scale in the true one
    ui::Size shown = ui::frameSize();
    w.log.line("Frame window size is (W*H):", shown.x, " by ", shown.y);
    w.log.line("Frame window handle:", ui::frameHandle());
    w.log.line("--- размеры материнского окна (пикс)");
    w.log.line("WindowSizeX=", frame.x - 8);
    w.log.line("WindowSizeY=", frame.y - 32);
    WindowSize size = labWindowSize(frame.x, frame.y);
    w.window.WindowSizeX = size.x, w.window.WindowSizeY = size.y;
    w.log.line("--- размеры материнского окна после уточнения (пикс)");
    w.log.line("WindowSizeX=", size.x);
    w.log.line("WindowSizeY=", size.y);
}

/// Two would write over each other's results.
static void workAloneIn(const std::filesystem::path &folder, const std::string &name) {
    if (takeFolder(folder)) return;
    ui::messageBox("Orvant уже запущен в " + name + "\rВторой здесь работать не может.", " ORVANT");
    ui::stopProgram();
}

void MAIN__(Workstation &w) {
    workAloneIn(".", "этой папке.");
    try {
        w.log.open(runLog);
    } catch (const LabStop &trouble) { giveUp(trouble.what(), runLog); }
    w.log.line("Frame window hWnd=", ui::frameHandle());
    sizeWindow(w);
    ui::setFrameTitle(" Velmora (Orvant)");
    ui::setAbout(about);
    SET_WIND_1(w.window, w.log);
    if (auto paths = readPaths(w.log))
        w.paths = *paths;
    else {
        w.log.line("ORVANT_PODG) ОШИБКА открытия orvant_path.dat!");
        giveUp("  ERROR! No file orvant_path.dat ", "  orvant_path.dat ");
    }
    std::error_code none;
    if (!std::filesystem::equivalent(".", w.paths.orvant_path, none)) // else it has been taken
        workAloneIn(w.paths.orvant_path, "папке\r" + w.paths.orvant_path.string());
    ui::beforeEnd([&w] { return w.run.leaves(); });
    SET_FONT(w.log);
    SET_PAL(w.window);
    ui::messageBox(welcome, "ПОРЯДОК  РАБОТЫ  C  ORVANT");
}
