// The life of the BARRIER lab: from the choice of a task to its report, and the results on the screen.
#include "labs/barrier/screen/menu.h"
#include "labs/barrier/steps.h"
#include "labs/barrier/screen/results.h"
#include "labs/shared/shown_task.h"
#include "labs/shared/task_window.h"
#include "shell/texts.h"

namespace {

constexpr TaskLab taskLab{.name = "BARRIER",
                          .routine = "ZRN2_BD",
                          .extension = "de2",
                          .folder = &Paths::zrn2_path,
                          .noFilesCaption = "  FILES DATA for BARRIER ",
                          .nameColour = 155,
                          .nameX = 310,
                          .nameY = 2};

constexpr PlainWindow look{.screen = {.routine = "ZRN2_SET_WIND",
                                      .title = " Моделирование траекторий частиц в барьерной геометрии",
                                      .background = 185},
                           .heading = "B  A  R  R  I  E  R",
                           .shadow = {13, 11, 2},
                           .top = {155, 10, 2},
                           .time = 50,
                           .status = 22};

using ShownBarrier = ShownTask<BarrierTask, BarrierHistories, BarrierResults>;

} // namespace

/// The lab's thread.
static void ZRN2_STR(Workstation &w) {
    LabWindow &window = w.window;
    openPlainWindow(window, look, w.log);
    COLTEXTG(9, 470, 2, "TYPE:");

    TaskRun file(w, taskLab);
    if (!file.chooseFile()) return;
    TaskHeader head = readTaskHeader(*file.in, w.log, true);
    COLTEXTG(12, 520, 2, head.type);
    COLTEXTG(155, 700, 2, head.constants);
    COLTEXTG(55, 217, window.ngyt, head.title);
    file.loadConstants(head.constants);

    auto lab = std::make_shared<ShownBarrier>(w, std::move(file), head.type);
    Transport &t = *lab->file.t;
    showPlainCutoffs(t);
    if (lab->task.ZRD.empty()) {
        MESSAGE(window, 12, "Don\"t calculate differential results after barriers!");
        ui::sleepMs(2500);
    }
    showHistories(lab, w, w.paths.zrn2_path / "res_prom.re2", "***ZRN2_STR)        Путь к файлу промежуточных выдач:",
                  [&](auto &run, Transport &t) { ZARNE2(run, t); });
    COLTEXTG(12, 217, 2 * window.ngyt, lab->file.whereResultsAre());
}

void ZRN2_START(Workstation &w) { w.run.start(barrierMember, ZRN2_STR); }
