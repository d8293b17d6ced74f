#include "orvant/menus.h"
#include "labs/albedo/menu.h"
#include "labs/barrier/screen/menu.h"
#include "labs/bf/menu.h"
#include "labs/bremsstrahlung/screen/menu.h"
#include "labs/constants/menu.h"
#include "labs/demo/menu.h"
#include "labs/flux/screen/menu.h"
#include "labs/phantom/screen/menu.h"
#include "labs/protect/menu.h"
#include "labs/utility/menu.h"
#include "orvant/viewers.h"
#include "shell/workstation.h"

std::vector<ui::MenuItem> menus(Workstation &w) {
    namespace command = ui::command;
    auto start = [&w](void (*routine)(Workstation &)) { return [&w, routine] { routine(w); }; };
    auto stop = [&w](const Member &lab) { return [&w, &lab] { w.run.stop(lab); }; };
    auto change = [&w](const Member &lab, int code) { return [&w, &lab, code] { w.run.change(lab, code); }; };
    auto changeAlbedo = [&w](int code) { return [&w, code] { ALB_CHANGE(w, code); }; };
    auto view = [&w](const char *name) { return viewer(w, name); };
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
        {"&DEMO", "&Change:/Particle", change(demoMember, CH_PART), true},
        {"&DEMO", "&Change:/Energy", change(demoMember, CH_ENER), true},
        {"&DEMO", "&Change:/Substance", change(demoMember, CH_SUBS), true},
        {"&DEMO", "&Change:/Angle", change(demoMember, CH_ANGL), true},
        {"&DEMO", "&Change:/Zmax", change(demoMember, CH_ZMAX), true},
        {"&DEMO", "&Change:/Geometry", change(demoMember, CH_GEOM), true},
        {"&DEMO", "&Change:/Rmax", change(demoMember, CH_RMAX), true},
        {"&DEMO", "&Change:/XYZ_0", change(demoMember, CH_XYZ0), true},
        {"&DEMO", "&Change:/"},
        {"&DEMO", "&Change:/E_Field", change(demoMember, CH_EFIELD), true},
        {"&DEMO", "&Change:/B_Field", change(demoMember, CH_BFIELD), true},
        {"&DEMO", "Stop DEMO", stop(demoMember), true},
        {"&DEMO", ""},
        {"&DEMO", "Questions", view("DEMO_QUEST")},
        {"&DEMO", "Tasks", view("DEMO_TASK")},

        {"&BF", "Help BF", view("FN_HELP")},
        {"&BF", ""},
        {"&BF", "Start BF", start(FN_START)},
        {"&BF", "&Change:/Precision", change(bfMember, CH_TOCHN), true},
        {"&BF", "&Change:/Max Phot", change(bfMember, CH_MDG), true},
        {"&BF", "Stop BF", stop(bfMember), true},
        {"&BF", ""},
        {"&BF", "Questions", view("FN_QUEST")},
        {"&BF", "Tasks", view("FN_TASK")},

        {"&ALBEDO", "Help ALBEDO", view("ALB_HELP")},
        {"&ALBEDO", "Table XRAYS", view("ALB_XRAYS")},
        {"&ALBEDO", ""},
        {"&ALBEDO", "Start ALBEDO", start(ALB_START)},
        {"&ALBEDO", "&Change/Image Spectrum", changeAlbedo(ALB_CH_TIPSP), true},
        {"&ALBEDO", "&Change/Emax Spectrum", changeAlbedo(ALB_CH_EMAXSP), true},
        {"&ALBEDO", "&Change/Scale Y Spectrum", changeAlbedo(ALB_CH_SCALEYSP), true},
        {"&ALBEDO", "&Change/"},
        {"&ALBEDO", "&Change/Particles", changeAlbedo(ALB_CH_PART), true},
        {"&ALBEDO", "&Change/Energy", changeAlbedo(ALB_CH_ENER), true},
        {"&ALBEDO", "&Change/Angle", changeAlbedo(ALB_CH_ANGL), true},
        {"&ALBEDO", "&Change/Emax reflected Particles", changeAlbedo(ALB_CH_EMAX_PART), true},
        {"&ALBEDO", "&Change/Zmax Target", changeAlbedo(ALB_CH_ZMAX), true},
        {"&ALBEDO", "&Change/Substance", changeAlbedo(ALB_CH_SUBST), true},
        {"&ALBEDO", "Stop ALBEDO", stop(albedoMember), true},
        {"&ALBEDO", ""},
        {"&ALBEDO", "Questions", view("ALB_QUEST")},
        {"&ALBEDO", "Tasks", view("ALB_TASK")},

        {"&CONST", "Help CONST", view("CONST_HELP")},
        {"&CONST", ""},
        {"&CONST", "Start CONST", start(CONST_START)},
        {"&CONST", ""},
        {"&CONST", "Elements", view("TABLE_ELEM")},
        {"&CONST", "Substens", view("TABLE_SUBST")},

        {"&PROTECT", "Help BREMSS", view("BREMSS_HELP")},
        {"&PROTECT", "Help X-RAYS", view("XRAYS_HELP")},
        {"&PROTECT", "Help G(k;p;u;g)", view("G_HELP")},
        {"&PROTECT", ""},
        {"&PROTECT", "Geometries", PROT_GEOMS},
        {"&PROTECT", ""},
        {"&PROTECT", "Start BREMSS", start(BREMSS_START)},
        {"&PROTECT", ""},
        {"&PROTECT", "Start X-RAYS", start(XRAYS_START)},
        {"&PROTECT", ""},
        {"&PROTECT", "Start G(k;p;u;g)", start(G_START)},
        {"&PROTECT", ""},
        {"&PROTECT", "Start VEMTRA", start(VEMTRA_START)},
        {"&PROTECT", ""},

        {"&UTILITY", "&Calc", CALCULATOR},
        {"&UTILITY", ""},
        {"&UTILITY", "Start Kruvel", start(KRUVEL_START)},
        {"&UTILITY", ""},
        {"&UTILITY", "Utility_1", start(UTIL1_START)},
        {"&UTILITY", ""},
        {"&UTILITY", "Histogram", start(HIST_START)},
        {"&UTILITY", ""},
        {"&UTILITY", "Spectrum", start(SPECTRUM_START)},
        {"&UTILITY", "Help SPECTRUM", view("SPECTRUM_HELP")},

        {"&BARRIER", "Help BARRIER", view("ZRN2_HELP")},
        {"&BARRIER", "Data", view("ZRN2_HELPDATA")},
        {"&BARRIER", "Sources", view("ZRN2_SRC_HELP")},
        {"&BARRIER", "Geometry", view("ZRN2_GEOM")},
        {"&BARRIER", "Palette", view("ZRN2_PAL")},
        {"&BARRIER", ""},
        {"&BARRIER", "Start BARRIER", start(ZRN2_START)},
        {"&BARRIER", "Stop BARRIER", stop(barrierMember), true},

        {"&PHANTOM", "Help PHANTOM", view("PHANTOM_HELP")},
        {"&PHANTOM", "Data File", view("PHANTOM_HELPDATAF")},
        {"&PHANTOM", "Data Window", view("PHANTOM_HELPDATAW")},
        {"&PHANTOM", "Sources", view("PHANTOM_SRC_HELP")},
        {"&PHANTOM", "Palette", view("ZRN2_PAL")},
        {"&PHANTOM", ""},
        {"&PHANTOM", "Start PHANTOM", start(PHANTOM_START)},
        {"&PHANTOM", "Stop PHANTOM", stop(phantomMember), true},

        {"&BREMSSTRAHLUNG", "Help BREMSSTRAHLUNG", view("BREMSSTR_HELP")},
        {"&BREMSSTRAHLUNG", "Data", view("BREMSSTR_HELPDATA")},
        {"&BREMSSTRAHLUNG", "Sources", view("BREMSSTR_SRC_HELP")},
        {"&BREMSSTRAHLUNG", "Palette", view("ZRN2_PAL")},
        {"&BREMSSTRAHLUNG", ""},
        {"&BREMSSTRAHLUNG", "Start BREMSSTRAHLUNG", start(BREMSSTR_START)},
        {"&BREMSSTRAHLUNG", "Stop BREMSSTRAHLUNG", stop(bremsstrahlungMember), true},

        {"&FLUX", "Help FLUX", view("FLUX_HELP")},
        {"&FLUX", "Data", view("FLUX_HELPDATA")},
        {"&FLUX", "Sources", view("FLUX_SRC_HELP")},
        {"&FLUX", "Geometry", view("ZRN2_GEOM")},
        {"&FLUX", "Palette", view("ZRN2_PAL")},
        {"&FLUX", ""},
        {"&FLUX", "Start FLUX", start(FLUX_START)},
        {"&FLUX", "Stop FLUX", stop(fluxMember), true},

        {"&Help", "Help ORVANT", view("ORV_HELP")},
        {"&Help", ""},
        {"&Help", "&About ORVANT", command::about, true},
    };
    // clang-format on
}
