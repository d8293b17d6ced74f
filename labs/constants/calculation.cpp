// The calculation on the screen: which step runs, how far it is, what is written.
#include "constants/calculation.h"
#include "constants/file.h"
#include "constants/report.h"
#include "labs/constants/state.h"
#include "platform/files/codepage.h"
#include "platform/files/records.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/texts.h"
#include <chrono>
#include <ctime>

namespace {

using Clock = std::chrono::steady_clock;

void logTime(Log &log, const char *label) {
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    log.line(label, local.tm_hour, local.tm_min, local.tm_sec);
}

/// Step and its share that is ready, some ten times a second. Each step can be read, however quick it is.
class ProgressLine {
public:
    explicit ProgressLine(const ConstView &view)
        : view(view) {}
    void operator()(std::string_view step, int ready, int of) {
        ui::checkpoint();
        bool fresh = step != last;
        if (!fresh && ready < of && Clock::now() - shown < std::chrono::milliseconds(100)) return;
        if (fresh && !last.empty()) ui::sleepMs(100);
        if (fresh) MESSAG_1(view.window, 11, 150, view.statusY(), fit(std::string(step), 21));
        MESSAG_1(view.window, 15, 250, view.statusY(), formatted("(I3,' %')", 100 * ready / of));
        last = step, shown = Clock::now();
    }

private:
    const ConstView &view;
    std::string_view last;
    Clock::time_point shown{};
};

/// Writes a file of the run and says whether it succeeded; a failure is told and does not end the run.
template <class Write>
void writeFile(const ConstLab &lab, const std::string &kind, int colour, int successColour, Write write) {
    const ConstView &view = lab.view;
    auto path = lab.path(kind);
    view.clearStatus();
    MESSAG_1(view.window, colour, 350, view.statusY(), "Write in file: " + path.filename().string());
    try {
        write(path);
        lab.w.log.line("CALCWR) запись в " + kind + " ios= ", 0);
        MESSAG_1(view.window, successColour, 850, view.statusY(), "( O\"Key! )");
    } catch (const LabStop &failure) {
        lab.w.log.line("CALCWR) запись в " + kind + " ios= ", failure.what());
        MESSAG_1(view.window, 14, 850, view.statusY(), "ERROR");
        ui::messageBox(failure.what(), "  CONST ");
    }
    ui::sleepMs(500);
}

} // namespace

void calculate(ConstLab &lab) {
    const ConstView &view = lab.view;
    Log &log = lab.w.log;
    auto start = Clock::now();
    logTime(log, "CALCWR) thour_1,tmin_1,tsec_1:");
    view.clearStatus();
    MESSAG_1(view.window, 14, 20, view.statusY(), "CALCULATION:");

    auto constants = std::make_unique<Constants>();
    Calculation calculation{lab.task, *constants, log, lab.w.paths.const_path, ProgressLine(view)};
    CALCWR(calculation);

    if (lab.report)
        writeFile(lab, "frc", 10, 15, [&](auto &path) {
            Log report;
            report.replace(path);
            CONPPRI(*constants, report);
            report.close();
        });
    if (lab.file) writeFile(lab, "fce", 11, 14, [&](auto &path) { writeConstants(*constants, path); });

    logTime(log, "CALCWR) thour_2,tmin_2,tsec_2:");
    auto seconds = std::chrono::duration_cast<std::chrono::seconds>(Clock::now() - start).count();
    view.clearStatus();
    MESSAG_1(view.window, 14, 20, view.statusY(), "TIME:  min =      sec =       ");
    MESSAG_1(view.window, 15, 150, view.statusY(), formatted("(I2)", seconds / 60));
    MESSAG_1(view.window, 15, 270, view.statusY(), formatted("(I2)", seconds % 60));
    MESSAG_1(view.window, 10, 350, view.statusY(), "End calculate.");
    ui::sleepMs(500);
}
