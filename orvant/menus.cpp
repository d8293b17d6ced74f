#include "orvant/menus.h"
#include "labs/constants/menu.h"
#include "labs/demo/menu.h"
#include "shell/launchers.h"
#include "shell/viewers.h"
#include "shell/workstation.h"

std::vector<ui::MenuItem> menus(Workstation &w) {
    namespace command = ui::command;
    auto start = [&w](void (*routine)(Workstation &)) { return [&w, routine] { routine(w); }; };
    auto stop = [&w](Member lab) { return [&w, lab] { w.run.stop(lab); }; };
    auto change = [&w](Member lab, int code) { return [&w, lab, code] { w.run.change(lab, code); }; };
    auto view = [&w](const char *name) { return viewer(w, name); };
    auto notBuilt = [](const std::string &lab) {
        return [lab] { ui::messageBox(" Режим \"" + lab + "\" в этой версии ещё не построен.", " ORVANT"); };
    };
    // clang-format off
    return {
        {"&File", "&Exit", command::exit, true},

        {"&Edit", "&Select Text", command::selectText, true},
        {"&Edit", "&Select Graph", command::selectGraphics, true},
        {"&Edit", "&Select All", command::selectAll, true},
        {"&Edit", "&Copy", command::copy, true},

        {"&Window", "&Cascade", command::cascade, true},
        {"&Window", "&Tile", command::tile, true},
        {"&Window", ""},
        {"&Window", "&Windows"}, // the open windows

        {"&Pause", "&Pause", command::pause, true},

        {"&DEMO", "Help DEMO", view("DEMO_HELP")},
        {"&DEMO", ""},
        {"&DEMO", "Start DEMO", start(DEMO_START)},
        {"&DEMO", "&Change:/Particle", change(Member::DEMO, CH_PART), true},
        {"&DEMO", "&Change:/Energy", change(Member::DEMO, CH_ENER), true},
        {"&DEMO", "&Change:/Substance", change(Member::DEMO, CH_SUBS), true},
        {"&DEMO", "&Change:/Angle", change(Member::DEMO, CH_ANGL), true},
        {"&DEMO", "&Change:/Zmax", change(Member::DEMO, CH_ZMAX), true},
        {"&DEMO", "&Change:/Geometry", change(Member::DEMO, CH_GEOM), true},
        {"&DEMO", "&Change:/Rmax", change(Member::DEMO, CH_RMAX), true},
        {"&DEMO", "&Change:/XYZ_0", change(Member::DEMO, CH_XYZ0), true},
        {"&DEMO", "&Change:/"},
        {"&DEMO", "&Change:/E_Field", change(Member::DEMO, CH_EFIELD), true},
        {"&DEMO", "&Change:/B_Field", change(Member::DEMO, CH_BFIELD), true},
        {"&DEMO", "Stop DEMO", stop(Member::DEMO), true},
        {"&DEMO", ""},
        {"&DEMO", "Questions", view("DEMO_QUEST")},
        {"&DEMO", "Tasks", view("DEMO_TASK")},

        {"&BF", "Help BF", notBuilt("BF")},
        {"&BF", ""},
        {"&BF", "Start BF", notBuilt("BF")},
        {"&BF", "&Change:/Precision", notBuilt("BF")},
        {"&BF", "&Change:/Max Phot", notBuilt("BF")},
        {"&BF", "Stop BF", stop(Member::BF), true},
        {"&BF", ""},
        {"&BF", "Questions", notBuilt("BF")},
        {"&BF", "Tasks", notBuilt("BF")},

        {"&ALBEDO", "Help ALBEDO", notBuilt("ALBEDO")},
        {"&ALBEDO", "Table XRAYS", notBuilt("ALBEDO")},
        {"&ALBEDO", ""},
        {"&ALBEDO", "Start ALBEDO", notBuilt("ALBEDO")},
        {"&ALBEDO", "&Change/Image Spectrum", notBuilt("ALBEDO")},
        {"&ALBEDO", "&Change/Emax Spectrum", notBuilt("ALBEDO")},
        {"&ALBEDO", "&Change/Scale Y Spectrum", notBuilt("ALBEDO")},
        {"&ALBEDO", "&Change/"},
        {"&ALBEDO", "&Change/Particles", change(Member::ALBEDO, -1), true},
        {"&ALBEDO", "&Change/Energy", change(Member::ALBEDO, -2), true},
        {"&ALBEDO", "&Change/Angle", change(Member::ALBEDO, -3), true},
        {"&ALBEDO", "&Change/Emax reflected Particles", change(Member::ALBEDO, -4), true},
        {"&ALBEDO", "&Change/Zmax Target", change(Member::ALBEDO, -5), true},
        {"&ALBEDO", "&Change/Substance", change(Member::ALBEDO, -6), true},
        {"&ALBEDO", "Stop ALBEDO", stop(Member::ALBEDO), true},
        {"&ALBEDO", ""},
        {"&ALBEDO", "Questions", notBuilt("ALBEDO")},
        {"&ALBEDO", "Tasks", notBuilt("ALBEDO")},

        {"&CONST", "Help CONST", view("CONST_HELP")},
        {"&CONST", ""},
        {"&CONST", "Start CONST", start(CONST_START)},
        {"&CONST", ""},
        {"&CONST", "Elements", view("TABLE_ELEM")},
        {"&CONST", "Substens", view("TABLE_SUBST")},

        {"&PROTECT", "Help BREMSS", notBuilt("BREMSS")},
        {"&PROTECT", "Help X-RAYS", notBuilt("X-RAYS")},
        {"&PROTECT", "Help G(k;p;u;g)", notBuilt("G(k;p;u;g)")},
        {"&PROTECT", ""},
        {"&PROTECT", "Geometries", notBuilt("Geometries")},
        {"&PROTECT", ""},
        {"&PROTECT", "Start BREMSS", notBuilt("BREMSS")},
        {"&PROTECT", ""},
        {"&PROTECT", "Start X-RAYS", notBuilt("X-RAYS")},
        {"&PROTECT", ""},
        {"&PROTECT", "Start G(k;p;u;g)", notBuilt("G(k;p;u;g)")},
        {"&PROTECT", ""},
        {"&PROTECT", "Start VEMTRA", start(VEMTRA_START)},
        {"&PROTECT", ""},

        {"&UTILITY", "&Calc", CALCULATOR},
        {"&UTILITY", ""},
        {"&UTILITY", "Start Kruvel", start(KRUVEL_START)},
        {"&UTILITY", ""},
        {"&UTILITY", "Utility_1", notBuilt("Utility_1")},
        {"&UTILITY", ""},
        {"&UTILITY", "Histogram", notBuilt("Histogram")},
        {"&UTILITY", ""},
        {"&UTILITY", "Spectrum", notBuilt("Spectrum")},
        {"&UTILITY", "Help SPECTRUM", notBuilt("SPECTRUM")},

        {"&BARRIER", "Help BARRIER", notBuilt("BARRIER")},
        {"&BARRIER", "Data", notBuilt("BARRIER")},
        {"&BARRIER", "Sources", notBuilt("BARRIER")},
        {"&BARRIER", "Geometry", view("ZRN2_GEOM")},
        {"&BARRIER", "Palette", view("ZRN2_PAL")},
        {"&BARRIER", ""},
        {"&BARRIER", "Start BARRIER", notBuilt("BARRIER")},
        {"&BARRIER", "Stop BARRIER", stop(Member::BARRIER), true},

        {"&PHANTOM", "Help PHANTOM", notBuilt("PHANTOM")},
        {"&PHANTOM", "Data File", notBuilt("PHANTOM")},
        {"&PHANTOM", "Data Window", notBuilt("PHANTOM")},
        {"&PHANTOM", "Sources", notBuilt("PHANTOM")},
        {"&PHANTOM", "Palette", view("ZRN2_PAL")},
        {"&PHANTOM", ""},
        {"&PHANTOM", "Start PHANTOM", notBuilt("PHANTOM")},
        {"&PHANTOM", "Stop PHANTOM", stop(Member::PHANTOM), true},

        {"&BREMSSTRAHLUNG", "Help BREMSSTRAHLUNG", notBuilt("BREMSSTRAHLUNG")},
        {"&BREMSSTRAHLUNG", "Data", notBuilt("BREMSSTRAHLUNG")},
        {"&BREMSSTRAHLUNG", "Sources", notBuilt("BREMSSTRAHLUNG")},
        {"&BREMSSTRAHLUNG", "Palette", view("ZRN2_PAL")},
        {"&BREMSSTRAHLUNG", ""},
        {"&BREMSSTRAHLUNG", "Start BREMSSTRAHLUNG", notBuilt("BREMSSTRAHLUNG")},
        {"&BREMSSTRAHLUNG", "Stop BREMSSTRAHLUNG", stop(Member::BREMSSTRAHLUNG), true},

        {"&FLUX", "Help FLUX", notBuilt("FLUX")},
        {"&FLUX", "Data", notBuilt("FLUX")},
        {"&FLUX", "Sources", notBuilt("FLUX")},
        {"&FLUX", "Geometry", view("ZRN2_GEOM")},
        {"&FLUX", "Palette", view("ZRN2_PAL")},
        {"&FLUX", ""},
        {"&FLUX", "Start FLUX", notBuilt("FLUX")},
        {"&FLUX", "Stop FLUX", stop(Member::FLUX), true},

        {"&Help", "Help ORVANT", view("ORV_HELP")},
        {"&Help", ""},
        {"&Help", "&About ORVANT", command::about, true},
    };
    // clang-format on
}
