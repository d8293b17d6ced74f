// The life of the BREMSSTRAHLUNG lab: from the choice of a task to its report, and the results on the screen.
#include "labs/bremsstrahlung/menu.h"
#include "labs/bremsstrahlung/report.h"
#include "labs/bremsstrahlung/results.h"
#include "labs/shared/task_run.h"
#include "labs/shared/watched_histories.h"
#include "platform/files/paths.h"
#include "platform/graphics.h"
#include "platform/text.h"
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

constexpr KNOP_FRAME colourBox{
    .x1 = 12, .y1 = 76, .x2 = 135, .y2 = 142, .width = 3, .light = 137, .dark = 158, .corner = 136},
    energyBox{.x1 = 12, .y1 = 152, .x2 = 135, .y2 = 245, .width = 3, .light = 137, .dark = 158, .corner = 136};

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

void BREMSSTR_SET_WIND(Workstation &w) {
    constexpr const char *picture = "phone_bremss.bmp";
    constexpr int white = 15, size = 50;
    SET_WIND(w.window,
             {.routine = "BREMSSTR_SET_WIND",
              .title = " Расчет спектрально-углового распределения тормозного излучения",
              .background = white},
             w.log);
    const std::filesystem::path file = onDisk(w.paths.orvant_path / picture);
    w.log.line(" phone_bremss.bmp phath =", file.string());
    if (coverWindow(w.window, file, size, size))
        w.log.line(" ширина, высота рис. phone_bremss.bmp(пикс) =", size, size);
    else
        w.log.line(" File phone_bremss.bmp not found");
}

void heading(const LabWindow &window) {
    ui::Batch together;
    const int h = window.ngyt;
    ui::setFont("t'Arial Cyr'h18w10e");
    COLTEXTG(16, 11, 3, "B R E M S S T R A H L U N G");
    COLTEXTG(12, 9, 1, "B R E M S S T R A H L U N G");
    ui::setFont(font::heading);
    COLTEXTG(1, 310, 3, "FILE DATA:");
    COLTEXTG(1, 650, 3, "FILE CONST:");
    COLTEXTG(1, 10, h + 8, "HISTORIES =");
    COLTEXTG(0, 10, 2 * h + 13, "t =");
    COLTEXTG(0, 82, 2 * h + 13, "m"); // beside the fields of the counter
    COLTEXTG(0, 137, 2 * h + 13, "s");
    auto field = [](int x1, int y1, int x2, int light, int dark) {
        KNOP({.x1 = x1, .y1 = y1, .x2 = x2, .y2 = y1 + 17, .width = 2, .light = light, .dark = dark, .corner = 21});
    };
    field(115, h + 6, 230, 8, 24);
    field(34, 2 * h + 13, 77, 24, 8);
    field(102, 2 * h + 13, 132, 24, 8);
    ui::setColour(9);
    ui::rectangle(false, 1, window.nyp - 23, window.nxp, window.nyp - 1);
}

} // namespace

/// The lab's thread.
static void BREMSSTR_STR(Workstation &w) {
    LabWindow &window = w.window;
    BREMSSTR_SET_WIND(w);
    SET_FONT(w.log);
    heading(window);
    window.MSG_BOX = {2, window.nyp - 22, window.nxp - 3, 19};
    colourLegend(colourBox, {});
    energyLegend(energyBox);

    TaskRun file(w, taskLab);
    if (!file.chooseFile()) return;
    TaskHeader head = readTaskHeader(*file.in, w.log, false);
    COLTEXTG(155, 750, 3, head.constants);
    COLTEXTG(155, 307, window.ngyt + 2, head.title);
    file.loadConstants(head.constants);

    auto lab = std::make_shared<Bremsstrahlung>(w, std::move(file));
    Transport &t = *lab->file.t;
    ui::setFont(font::heading);
    energyLegendValues(energyBox, t.EEL, t.EGL, t.EPL);
    ui::setFont(font::text);
    lab->view.ZRN2_XYZ(true);

    auto &run = lab->run.emplace(w, lab->view, lab->task.run, lab->task, t);
    run.intermediate = w.paths.bremsstrahlung_path / "res_prom.rbr";
    run.counter.fields = {.NIST{125, 6, 100, 16}, .minutes{44, 13, 32, 17}, .seconds{106, 13, 24, 17}};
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
