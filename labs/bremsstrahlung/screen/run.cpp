// The life of the BREMSSTRAHLUNG lab: from the choice of a task to its report, and the results on the screen.
#include "labs/bremsstrahlung/screen/menu.h"
#include "labs/bremsstrahlung/steps.h"
#include "labs/bremsstrahlung/screen/results.h"
#include "labs/shared/shown_task.h"
#include "labs/shared/task_window.h"
#include "shell/texts.h"

namespace {

constexpr TaskLab taskLab{.name = "BREMSSTRAHLUNG",
                          .routine = "BREMSSTR_BD",
                          .extension = "dbr",
                          .folder = &Paths::bremsstrahlung_path,
                          .noFilesCaption = "  FILES DATA for BREMSSTRAHLUNG",
                          .nameColour = 155,
                          .nameX = 410,
                          .nameY = 3,
                          .nameRoom = 230};

using ShownBremsstrahlung = ShownTask<BremsstrahlungTask, BremsstrahlungHistories, BremsstrahlungResults>;

TaskWindow look(const Workstation &w) {
    constexpr int white = 15, size = 50;
    return {.screen = {.routine = "BREMSSTR_SET_WIND",
                       .title = " Расчет спектрально-углового распределения тормозного излучения",
                       .background = white},
            .picture = w.paths.orvant_path / "phone_bremss.bmp",
            .width = size,
            .height = size,
            .heading = "B R E M S S T R A H L U N G",
            .shadow = {16, 11, 3},
            .top = {12, 9, 1},
            .labels = 1,
            .time = 0,
            .light = 8,
            .dark = 24,
            .frame = 9};
}

} // namespace

/// The lab's thread.
static void BREMSSTR_STR(Workstation &w) {
    LabWindow &window = w.window;
    openTaskWindow(window, look(w), w.log);

    TaskRun file(w, taskLab);
    if (!file.chooseFile()) return;
    TaskHeader head = readTaskHeader(*file.in, w.log, false);
    showTask(window, 155, head.constants, head.title);
    file.loadConstants(head.constants);

    auto lab = std::make_shared<ShownBremsstrahlung>(w, std::move(file));
    showCutoffs(*lab->file.t);
    showHistories(lab, w, w.paths.bremsstrahlung_path / "res_prom.rbr",
                  "***BREMSSTR_STR)        Путь к файлу промежуточных выдач:", [&](auto &run, Transport &t) {
                      run.counter.fields = taskCounter;
                      ZARNE44(run, t);
                  });
    COLTEXTG(12, 310, 2 * window.ngyt, lab->file.whereResultsAre());
}

void BREMSSTR_START(Workstation &w) { w.run.start(bremsstrahlungMember, BREMSSTR_STR); }
