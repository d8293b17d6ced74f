// A small lab, written as the real ones are, for the tests of the window layer and of the run frame.
#include "labs/barrier/screen/menu.h"
#include "labs/demo/menu.h"
#include "labs/flux/screen/menu.h"
#include "labs/protect/menu.h"
#include "labs/utility/menu.h"
#include "platform/dialog.h"
#include "platform/graphics.h"
#include "platform/input.h"
#include "platform/program.h"
#include "platform/text.h"
#include "platform/window.h"
#include "shell/axes.h"
#include "shell/buttons.h"
#include "shell/counter.h"
#include "shell/entry.h"
#include "shell/numerics/random_test.h"
#include "shell/start.h"
#include "shell/start_point.h"
#include "shell/texts.h"
#include "shell/track_frame.h"
#include "shell/workstation.h"
#include <chrono>
#include <cmath>
#include <thread>

using namespace ui::control;

static const std::vector<ui::Template> dialogs = {
    {120, "Mode Orvant - \"DEMO\"", {{text(0, 40, "A walk of many steps", 2)}, yesNo()}},
    {124, "Particle", {{list(1006, 20, 4), text(1007, 20)}, {text(1008, 30)}, okCancel()}},
    {134, "Precision", {{text(1122, 16, "Precision, % ="), edit(1121, 6)}, {bar(1124)}, okCancel()}},
    {170, "BARRIER", {yesNo()}},
    {136, "Questions", {{list(1129, 40, 6, ui::Control::None)}, {button(1192, "OK")}}},
};

static std::atomic<double> precision{5};

static void askPrecision() {
    ui::Dialog d(134);
    const auto show = [&] { d.setText(1121, formatted("(F4.1)", precision.load())); };
    show();
    d.setPosition(1124, int(precision * 10), 150);
    d.enable(1, false);
    d.on(1121, [&] {
        const double value = std::atof(d.text(1121).c_str());
        d.enable(1, value > 0 && value <= 15);
        if (value > 0 && value <= 15) d.setPosition(1124, int((precision = value) * 10));
    });
    d.on(1124, [&] {
        precision = d.position(1124) * 0.1;
        show();
        d.enable(1, true);
    });
    d.run();
}

static std::string askParticle() {
    ui::Dialog d(124);
    d.setItems(1006, {"0 - photons", "1 - electrons", "2 - positrons", "3 - protons"});
    d.on(1006, [&] { d.setText(1007, d.text(1006).substr(4)); });
    return d.run() == 1 ? d.text(1007) : "photons";
}

static void walk(Workstation &w) {
    SET_WIND(w.window, {"DEMO_SET_WIND", " test lab", 180}, w.log);
    ui::setFont(font::text);
    const std::string particle = askParticle();
    COLTEXTG(9, 20, 60, "Number of histories:");
    const int wanted = NUMEL(w.window, 12, 230, 60, 3).value_or(0);
    COLTEXTG(12, 300, 60, particle + formatted(" (F4.1,' % N =',I4)", precision.load(), wanted));

    if (wanted == 777) ui::messageBox("So many?", "DEMO");
    auto strip = std::make_shared<ButtonStrip>(w.run, demoMember);
    strip->add({20, 300, 110, 20, 17, 9, 12}, "Erase", [&w, s = std::weak_ptr(strip)] {
        s.lock()->flash(0, "Erase");
        if (w.run.runs(demoMember)) return MESSAGE(w.window, 12, "erased");
        COLTEXTG(9, 20, 400, "Name:"); // a dialogue of the window thread, after the run
        const auto name = WWOD_TEXT(w.window, 12, 80, 400, 6);
        COLTEXTG(9, 20, 430, "saved " + name.value_or("nothing"));
    });
    ButtonStrip::listen(strip);

    for (int history = 1; w.run.wanted() != RunFrame::stopping; ++history) {
        const auto before = std::chrono::steady_clock::now();
        ui::checkpoint();
        if (std::chrono::steady_clock::now() - before > std::chrono::milliseconds(10)) COLTEXTG(12, 20, 460, "held");
        strip->perform();
        if (w.run.wanted() < 0) {
            w.run.changed();
            MESSAGE(w.window, 12, "now " + askParticle());
        }
        if (history == wanted) break;
        ui::setViewport(171, 121, ui::width - 28, ui::height - 80);
        ui::setWorld(0, -5, 10, 5);
        ui::setColour(9 + history % 6);
        double x = 0, y = 0, angle = 0;
        ui::moveToW(x, y);
        for (int step = 0; step < 40; ++step) {
            angle += w.random.RANDD() - 0.5;
            ui::lineToW(x += 0.3 * std::cos(angle), y += 0.3 * std::sin(angle));
        }
        ui::setViewport(0, 0, ui::width - 1, ui::height - 1);
        w.log.keep();
        if (history % 1000 == 0) MESSAG_1(w.window, 12, 20, 100, formatted("(I10)", history));
    }
    if (wanted == 20) { // it writes its last results and looks at no button any more
        COLTEXTG(12, 20, 490, "writing");
        std::this_thread::sleep_for(std::chrono::milliseconds(700));
    }
}

static void showQuestions() {
    ui::Dialog d(136);
    d.setItems(1129, {"", "What stops a photon?", "And an electron?", ""});
    d.show();
}

/// An entry field whose value goes to the log.
static void askField(Workstation &w, int kind) {
    ui::maximise();
    ui::setFont(font::text);
    if (kind == 0) {
        const auto value = WRZ(w.window, 12, 20, 60, 5);
        w.log.line("WRZ:", value ? formatted("(F24.15)", *value) : "Esc");
    } else if (kind == 1) {
        const auto value = NUMEL(w.window, 12, 20, 60, 3);
        w.log.line("NUMEL:", value ? std::to_string(*value) : "Esc");
    } else if (kind == 3)
        w.log.line("name:", typeName(w.window, 12, 20, 60, 8).value_or("Esc"));
    else
        w.log.line("WWOD_TEXT:", WWOD_TEXT(w.window, 12, 20, 60, 8).value_or("Esc"));
}

/// Short waits in which the program is woken all the time, but never again once their time has run out.
static void nap(Workstation &w) {
    using Clock = std::chrono::steady_clock;
    std::atomic<Clock::time_point> until{Clock::now()};
    std::jthread alarm([&](std::stop_token stop) {
        while (!stop.stop_requested())
            if (Clock::now() < until.load()) ui::wake();
    });
    for (int i = 0; i < 1000; ++i) {
        until = Clock::now() + std::chrono::milliseconds(1);
        ui::sleepMs(1);
    }
    w.log.line("slept well");
}

/// Pieces that the lab windows share, in their usual places.
static void showPieces(Workstation &w) {
    SET_WIND(w.window, {"PIECES_SET_WIND", " pieces", 185}, w.log);
    ui::setFont(font::heading);
    ZRN2_PART_COL({});
    ui::setFont(font::text);
    HistoryCounter counter;
    counter.ZRN2_WNIST(w.window, 99);
    KNOP({.x1 = 170, .y1 = 62, .x2 = 700, .y2 = 480, .width = 4});
    GRAPH_AXES graph{.gx0 = 225, .gy0 = 440, .gx1 = 680, .gytop = 87, .gxframe = 170, .x = {}, .y = {}};
    graph.x = {.title = "E, MeV", .decades = 3, .pixelsPerDecade = 150, .lowest = -2};
    graph.y = {.ticks = 4, .step = 0.5, .valuePerPixel = 0.006, .power = -3};
    ZRN2_GRDATA61(graph);
    ZRN2_GRDATA7(graph);
    KNOP({.x1 = 720, .y1 = 62, .x2 = 1250, .y2 = 480, .width = 4});
    graph.gx0 = 775, graph.gx1 = 1230, graph.gxframe = 720;
    graph.x = {.title = "Z, cm", .ticks = 6, .step = 2, .valuePerPixel = 0.03, .power = 1};
    graph.y = {.decades = 4, .pixelsPerDecade = 85, .lowest = -11};
    ZRN2_GRDATA6(graph);
    ZRN2_GRDATA71(graph);
}

int main(int argc, char **argv) {
    static Workstation w;
    ui::addDialogs(dialogs);
    ui::addDialogs(startPointDialogs);
    return ui::runProgram(argc, argv,
                          {{"&File", "&Exit", ui::command::exit, true},
                           {"&Edit", "Select &Text", ui::command::selectText, true},
                           {"&Edit", "Select &All", ui::command::selectAll, true},
                           {"&Edit", "&Copy", ui::command::copy, true},
                           {"&Window", "&Tile", ui::command::tile, true},
                           {"&Window", "", {}},
                           {"&Window", "&Windows"},
                           {"&Pause", "&Pause", ui::command::pause, true},
                           {"&DEMO", "Start DEMO", [] { w.run.start(demoMember, walk); }},
                           {"&DEMO", "&Change:/Particle", [] { w.run.change(demoMember, -1); }, true},
                           {"&DEMO", "&Change:/Precision", askPrecision},
                           {"&DEMO", "Stop DEMO", [] { w.run.stop(demoMember); }, true},
                           {"&DEMO", "Questions", showQuestions},
                           {"&Others", "Start BARRIER", [] { w.run.start(barrierMember, walk); }},
                           {"&Others", "Start FLUX", [] { w.run.start(fluxMember, walk); }},
                           {"&Others", "Start X-RAYS", [] { w.run.start(xraysMember, walk); }},
                           {"&Others", "Start BREMSS", [] { w.run.start(bremssMember, walk); }},
                           {"&Others", "Histogram", [] { w.run.start(histogramMember, walk); }},
                           {"&Fields", "WRZ", [] { askField(w, 0); }},
                           {"&Fields", "NUMEL", [] { askField(w, 1); }},
                           {"&Fields", "WWOD_TEXT", [] { askField(w, 2); }},
                           {"&Fields", "Name", [] { askField(w, 3); }},
                           {"&Fields", "Start point", [] { DLGRANDSEEDRUN(w.random, w.log); }},
                           {"&Fields", "RAND_TEST", [] { RAND_TEST(DLGRANDRUN(w.log), w.random, w.log); }},
                           {"&Fields", "Pieces", [] { showPieces(w); }},
                           {"&Fields", "PALVIEW", [] { PALVIEW(w.window, w.log); }},
                           {"&Fields", "Nap", [] { nap(w); }},
                           {"&Help", "&About", ui::command::about, true}},
                          [] { MAIN__(w); });
}
