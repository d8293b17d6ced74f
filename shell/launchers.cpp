#include "shell/launchers.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/dialogs.h"
#include "shell/workstation.h"

using namespace ui::control;

const std::vector<ui::Template> launcherDialogs = {
    {193,
     "Universal Tables of Marrick",
     {{text(0, 46,
            " Расчет  защиты\n от точечных изотропных моноэнергетических\n источников фотонов\n"
            " по универсальным таблицам Маррика",
            4)},
      startOrNot()},
     "Arial 11"},
    {211,
     "Calculation of circle area by Monte Carlo method",
     {{text(1384, 46, "Расчет площади круга методом Монте Карло\nCalculation of circle area by Monte Carlo method", 2)},
      startOrNot()},
     "Arial 11"},
};

void CALCULATOR() {
    for (const char *name : {"gnome-calculator", "kcalc", "mate-calc", "galculator", "qalculate-gtk", "qalculate-qt",
                             "deepin-calculator", "lxqt-calculator", "speedcrunch", "xcalc"})
        if (ui::startProgramFile(name, false)) return;
    ui::messageBox(" Калькулятор не установлен.\r Установите, например, пакет galculator.", " Calc");
}

static void runCompanion(Workstation &w, const char *label, const char *place) {
    std::string program = onDisk(w.paths.orvant_path / place).string();
    w.log.line(label, program);
    if (!ui::startProgramFile(program, true)) throw LabStop("Программа не запускается:\r" + program);
}

void KRUVEL_START(Workstation &w) {
    w.run.start(Member::KRUVEL,
                [](Workstation &w) { runCompanion(w, "KRUVEL_STR) kruvel_nam= ", "UTILITY/KRUVEL/kruvel"); });
}

void VEMTRA_START(Workstation &w) {
    w.run.start(Member::VEMTRA,
                [](Workstation &w) { runCompanion(w, "VEMTRA_STR) vemtra_nam= ", "PROTECT/VEMTRA/vemtra"); });
}
