// The life of the BREMSSTRAHLUNG lab: from the choice of a task to its report, and the results on the screen.
#include "labs/bremsstrahlung/menu.h"
#include "labs/bremsstrahlung/report.h"
#include "labs/bremsstrahlung/results.h"
#include "labs/shared/task_run.h"
#include "labs/shared/task_window.h"
#include "labs/shared/watched_histories.h"
#include "shell/start_point.h"
#include "shell/texts.h"

namespace {

constexpr TaskLab taskLab{.name = "BREMSSTRAHLUNG",
                          .routine = "BREMSSTR_BD",
                          .extension = "dbr",
                          .folder = &Paths::bremsstrahlung_path,
                          .noFiles = "  Don't FILES  *.dbr  in DIR /BREMSSTRAHLUNG/! ",
                          .noFilesCaption = "  FILES DATA for BREMSSTRAHLUNG",
                          .nameColour = 155,
                          .nameX = 410,
                          .nameY = 3};

/// The lab as long as its window shows results: the buttons work on after the run.
struct Bremsstrahlung {
    Bremsstrahlung(Workstation &w, TaskRun file)
        : file(std::move(file))
        , task(*this->file.in, w.paths.istraddat_path, *this->file.t)
        , view({task.grid, task.SUBST_COLOUR}, w.window, w.log) {}

    TaskRun file;
    BremsstrahlungTask task;
    ZonesView view;
    std::optional<WatchedHistories<BremsstrahlungHistories>> run{};
    std::optional<BremsstrahlungResults> results{};
};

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

    auto lab = std::make_shared<Bremsstrahlung>(w, std::move(file));
    Transport &t = *lab->file.t;
    showCutoffs(t);
    lab->view.ZRN2_XYZ(true);

    auto &run = lab->run.emplace(w, lab->view, lab->task.run, lab->task, t);
    run.intermediate = w.paths.bremsstrahlung_path / "res_prom.rbr";
    run.counter.fields = taskCounter;
    w.log.line("***BREMSSTR_STR)        Путь к файлу промежуточных выдач:", run.intermediate.string());
    auto &results = lab->results.emplace(w, lab->view, lab->task, run.scores, t);
    run.watch(results);
    ButtonStrip::listen({lab, &results.buttons});

    DLGRANDSEEDRUN(w.random, w.log);
    ZARNE44(run, t);
    run.end(t);
    COLTEXTG(12, 310, 2 * window.ngyt, "Результаты в файле: " + lab->file.RES_FILE.string());
}

void BREMSSTR_START(Workstation &w) { w.run.start(Member::BREMSSTRAHLUNG, BREMSSTR_STR); }
