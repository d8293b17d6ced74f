// The life of the FLUX lab: from the choice of a task to its report, and the results on the screen.
#include "labs/flux/menu.h"
#include "labs/flux/report.h"
#include "labs/flux/results.h"
#include "labs/shared/task_run.h"
#include "labs/shared/task_window.h"
#include "labs/shared/watched_histories.h"
#include "shell/start_point.h"
#include "shell/texts.h"

namespace {

constexpr TaskLab taskLab{.name = "FLUX",
                          .routine = "FLUX_BD",
                          .extension = "de5",
                          .folder = &Paths::flux_path,
                          .noFiles = "  Don't FILES  *.de5  in DIR /FLUX/! ",
                          .noFilesCaption = "  FILES DATA for FLUX ",
                          .nameColour = 15,
                          .nameX = 410,
                          .nameY = 3};

/// The lab as long as its window shows results: the buttons work on after the run.
struct Flux {
    Flux(Workstation &w, TaskRun file)
        : file(std::move(file))
        , task(*this->file.in, w.paths.istraddat_path, *this->file.t)
        , view({task.grid, task.SUBST_COLOUR, task.NBZ_NO}, w.window, w.log) {
        // Both frames are a little wider than in the other labs.
        Corners &outer = view.pane.frames.outer, &inner = view.pane.frames.inner;
        view.graph.area.x2 = outer.x2 + 5, inner.x2 = outer.x2;
        outer.x1 -= 5, outer.x2 += 15;
        view.graph.outer = outer;
    }

    TaskRun file;
    FluxTask task;
    ZonesView view;
    std::optional<WatchedHistories<FluxHistories>> run{};
    std::optional<FluxResults> results{};
};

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

    auto lab = std::make_shared<Flux>(w, std::move(file));
    Transport &t = *lab->file.t;
    showCutoffs(t);
    lab->view.ZRN2_XYZ(true);

    auto &run = lab->run.emplace(w, lab->view, lab->task.run, lab->task, t);
    run.intermediate = w.paths.flux_path / "res_prom.re5";
    run.responseFile = responseFileOf(lab->file.dat_file);
    run.counter.fields = taskCounter;
    w.log.line("***FLUX_STR) Путь к файлу промежуточных выдач:", run.intermediate.string());
    auto &results = lab->results.emplace(w, lab->view, lab->task, run.scores, t);
    run.watch(results);
    ButtonStrip::listen({lab, &results.buttons});

    DLGRANDSEEDRUN(w.random, w.log);
    ZARNE5(run, t);
    run.end(t);
    COLTEXTG(14, 350, 2 * window.ngyt,
             "Результаты в файле: " + lab->file.RES_FILE.string() +
                 (run.trouble.empty() ? "" : ". Функция отклика НЕ записана!"));
}

void FLUX_START(Workstation &w) { w.run.start(Member::FLUX, FLUX_STR); }
