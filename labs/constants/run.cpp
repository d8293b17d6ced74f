#include "labs/constants/menu.h"
#include "labs/constants/state.h"
#include "platform/dialog.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/graphics.h"
#include "platform/program.h"
#include "platform/text.h"
#include "shell/texts.h"

static void CONST_SET_WIND(Workstation &w) {
    SET_WIND(w.window,
             {.routine = "CONST_SET_WIND",
              .title = " Расчет констант и распределений, необходимых для статистического моделирования ",
              .background = 183,
              .columns = 100,
              .rows = 50},
             w.log);
    ui::setFont(font::text);
    w.window.MSG_BOX = {10, w.window.nyp - 50, 970, 20};
    ui::setColour(15);
    ui::rectangle(false, 5, 3, 106, 28);
    COLTEXTG(15, 12, 6, "C O N S T");
}

static void logPaths(Workstation &w) {
    static constexpr struct {
        const char *label, *below;
    } paths[] = {{"CONST_PODG) rwin= ", "rwin"}, {" path_dirfdc= ", "FDC/"},    {" files_fdc= ", "files_fdc"},
                 {" path_dirfrc= ", "FRC/"},     {" files_frc= ", "files_frc"}, {" path_dirfce= ", "FCE/"},
                 {" files_fce= ", "files_fce"},  {" esls_tab= ", "esls.tab"},   {" scoh_tab= ", "scoh.tab"},
                 {" spar_tab= ", "spar.tab"},    {" strip_tab= ", "strip.tab"}, {" dedxp_tab= ", "dedx_p.tab"}};
    for (auto [label, below] : paths) w.log.line(label, (w.paths.const_path / below).string());
}

/// The folders of the lab's files, each with its list file for other programs: files_fdc, files_frc, files_fce.
/// True when there are old tasks. A folder that can't be written needs no lists: constants can be calculated all the
/// same.
static bool CONST_PODG(Workstation &w) {
    logPaths(w);
    bool tasks = false;
    for (std::string folder : {"FDC", "FRC", "FCE"}) {
        std::error_code refused;
        std::filesystem::create_directories(w.paths.const_path / folder, refused);
        auto names = filesWithExtension(w.paths.const_path / folder, "." + folder);
        std::string listFile = "files_" + lowerCase(folder);
        try {
            Log list;
            list.replace(w.paths.const_path / listFile);
            for (auto &name : names) list.line(fit(name, 12));
            list.close();
            w.log.line("CONST_PODG) создали " + listFile);
        } catch (const LabStop &) { w.log.line("CONST_PODG) ОШИБКА создания " + listFile + " !"); }
        if (names.empty()) w.log.line("CONST_PODG) НЕТ файлов в /" + folder + "/ !");
        if (folder == "FDC") tasks = !names.empty();
    }
    if (!tasks) ui::messageBox("  NO FILES DIR /FDC/ ", "  DIR /FDC/ ");
    return tasks;
}

/// Asks whether the task is new or old. Closing the dialog repeats the last choice.
static bool askForOldTask(bool thereAreOld) {
    constexpr int newTask = 1194, oldTask = 1195;
    static bool old = false;
    ui::Dialog dialog(158);
    dialog.enable(oldTask, thereAreOld);
    int answer = dialog.run();
    if (answer == newTask || answer == oldTask) old = answer == oldTask;
    return old && thereAreOld;
}

/// The lab's thread.
static void CONST_STR(Workstation &w) {
    CONST_SET_WIND(w);
    ConstLab lab{w};
    lab.old = askForOldTask(CONST_PODG(w));
    if (lab.old) {
        lab.view.begin("ENTER  OLD  DATE");
        COLTEXTG(11, 150, w.window.ngyt, "FILE:");
        if (!openTask(lab)) return;
        CONST_OLD_E(lab);
        CONST_OLD_F(lab);
    } else {
        lab.view.begin("ENTER  NEW  DATE");
        if (!enterSubstances(lab)) return;
        CONST_NEW_E(lab);
        CONST_NEW_F(lab);
    }
    calculate(lab);
}

void CONST_START(Workstation &w) { w.run.start(constMember, CONST_STR); }
