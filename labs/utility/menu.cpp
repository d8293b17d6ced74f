#include "labs/utility/menu.h"
#include "labs/shared/companion.h"
#include "labs/shared/tool.h"
#include "labs/utility/tools.h"
#include "labs/utility/window.h"
#include "platform/program.h"
#include "platform/text.h"
#include "shell/texts.h"

/// Window and heading of a tool with EXIT and New Calc.
static void begin(Tool &tool, int x, int width, const char *name, const char *first, const char *second) {
    Workstation &w = tool.w;
    UTIL_SET_WIND(w, {name, "phone_util.bmp", 256, 256, {x, w.window.nyp - 40, width, 20}});
    ui::setFont("t'Arial Cyr'h20w10e");
    COLTEXTG(14, 25, 15, name);
    ui::setFont(font::text);
    COLTEXTG(121, 200, 5, first);
    COLTEXTG(121, 200, w.window.ngyt + 5, second);
    tool.addButtons();
}

static void UTIL1_STR(Workstation &w) {
    Tool tool(w, utility1Member);
    tool.run([&] {
        begin(tool, 200, w.window.nxp - 300, "UTILITY_1", "      РАСЧЕТ ИНТЕГРАЛОВ ОТ ПРОИЗВЕДЕНИЯ СПЕКТРА ФОТОНОВ НА",
              "СЕЧЕНИЯ ВЗАИМОДЕЙСТВИЯ ФОТОНОВ В ЗАДАННОМ ЭЛЕМЕНТАРНОМ ВЕЩЕСТВЕ");
        UTIL_1(tool);
    });
}

static void HIST_STR(Workstation &w) {
    Tool tool(w, histogramMember);
    tool.run([&] {
        begin(tool, 250, w.window.nxp - 400, "HISTOGRAM",
              "      ПОДГОТОВКА РАСПРЕДЕЛЕНИЙ, ПОЛУЧЕННЫХ В Orvant (и не только)",
              "      В ВИДЕ ГИСТОГРАММ, ДЛЯ ИЗОБРАЖЕНИЯ В ГРАФИЧЕСКОМ РЕДАКТОРЕ");
        HIST(tool);
    });
}

void CALCULATOR() {
    for (const char *name : {"gnome-calculator", "kcalc", "mate-calc", "galculator", "qalculate-gtk", "qalculate-qt",
                             "deepin-calculator", "lxqt-calculator", "speedcrunch", "xcalc"})
        if (ui::startProgramFile(name, false)) return;
    ui::messageBox(" Калькулятор не установлен.\r Установите, например, пакет galculator.", " Calc");
}

void KRUVEL_START(Workstation &w) {
    w.run.start(kruvelMember,
                [](Workstation &w) { runCompanion(w, "KRUVEL_STR) kruvel_nam= ", "UTILITY/KRUVEL/kruvel"); });
}
void UTIL1_START(Workstation &w) { w.run.start(utility1Member, UTIL1_STR); }
void HIST_START(Workstation &w) { w.run.start(histogramMember, HIST_STR); }
void SPECTRUM_START(Workstation &w) { w.run.start(spectrumMember, SPECTRUM); }
