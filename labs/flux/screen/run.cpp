// The life of the FLUX lab: from the choice of a task to its report, and the results on the screen.
#include "labs/flux/screen/menu.h"
#include "labs/flux/steps.h"
#include "labs/flux/screen/results.h"
#include "labs/shared/shown_task.h"
#include "labs/shared/task_window.h"
#include "shell/texts.h"

namespace {

constexpr TaskLab taskLab{.name = "FLUX",
                          .routine = "FLUX_BD",
                          .extension = "de5",
                          .folder = &Paths::flux_path,
                          .noFilesCaption = "  FILES DATA for FLUX ",
                          .nameX = 410,
                          .nameY = 3};

using ShownFlux = ShownTask<FluxTask, FluxHistories, FluxResults>;

/// Both frames are a little wider than in the other labs.
void widen(ZonesView &view) {
    Corners &outer = view.pane.frames.outer, &inner = view.pane.frames.inner;
    view.graph.area.x2 = outer.x2 - 5, inner.x2 = outer.x2; // leaves room for the power of ten below the axis
    outer.x1 -= 5, outer.x2 += 15;
    view.graph.outer = outer;
}

TaskWindow look(const Workstation &w) {
    return {.screen = {.routine = "FLUX_SET_WIND",
                       .title = " Вычисление потоковых характеристик поля излучения в поглотителе",
                       .background = 15},
            .picture = w.paths.flux_path / "phone_flux.bmp",
            .width = 258,
            .height = 195,
            .heading = "F  L  U  X",
            .shadow = {11, 20, 1},
            .top = {143, 22, 2},
            .labels = 11,
            .time = 11,
            .light = 90,
            .dark = 105,
            .frame = 10};
}

} // namespace

/// The lab's thread.
static void FLUX_STR(Workstation &w) {
    LabWindow &window = w.window;
    openTaskWindow(window, look(w), w.log);

    TaskRun file(w, taskLab);
    if (!file.chooseFile()) return;
    TaskHeader head = readTaskHeader(*file.in, w.log, false);
    showTask(window, 15, head.constants, head.title);
    file.loadConstants(head.constants);

    auto lab = std::make_shared<ShownFlux>(w, std::move(file));
    showCutoffs(*lab->file.t);
    widen(lab->view);
    if (lab->task.ZRD.empty()) {
        MESSAGE(window, 12, "Don\"t calculate differential results!");
        ui::sleepMs(2500);
    }
    showHistories(lab, w, w.paths.flux_path / "res_prom.re5",
                  "***FLUX_STR) Путь к файлу промежуточных выдач:", [&](auto &run, Transport &t) {
                      run.counter.fields = taskCounter;
                      run.responseFile = responseFileOf(lab->file.dat_file);
                      if (lab->task.response.on())
                          w.log.line("*путь к файлу результатов RF ", run.responseFile.string());
                      ZARNE5(run, t);
                  });
    COLTEXTG(14, 350, 2 * window.ngyt, lab->file.whereResultsAre());
    if (const std::string &trouble = lab->run->trouble; !trouble.empty())
        ui::messageBox("ERROR open flux_rf in FLUX_RESFUN! \r" + trouble, "  flux_rf  ");
}

void FLUX_START(Workstation &w) { w.run.start(fluxMember, FLUX_STR); }
