#include "labs/protect/menu.h"
#include "labs/protect/calculators.h"
#include "labs/shared/companion.h"
#include "labs/shared/list_choice.h"
#include "labs/shared/tool.h"

/// Primary or scattered radiation. Cancel keeps what is selected so far, at first the primary one.
static bool chooseScattered() {
    ui::Dialog dialog(168);
    ListChoice radiation(dialog, {1215, 1216, {"1 - первичное ", "2 - рассеянное"}}, 1);
    dialog.run();
    return radiation.item == 2;
}

/// The window of a calculator; its message line stands beside the buttons.
static void PROT_SET_WIND(Workstation &w, const char *title, int aboveEnd) {
    SET_WIND(w.window, {"PROT_SET_WIND", title, 184}, w.log);
    w.window.MSG_BOX = {130, w.window.nyp - aboveEnd, w.window.nxp - 150, 20};
}

static void XRAYS_STR(Workstation &w) {
    PROT_SET_WIND(w, " Расчет   защиты   от   рентгеновского   излучения", 50);
    Tool tool(w, xraysMember);
    tool.run([&] { PROT_XRAYS(tool, chooseScattered()); });
}

static void BREMSS_STR(Workstation &w) {
    PROT_SET_WIND(w, " Расчет   защиты   от   тормозного   излучения", 50);
    Tool tool(w, bremssMember);
    tool.run([&] { chooseScattered() ? PROT_BRM_SCATTER(tool) : PROT_BRM_STRAIGHT(tool); });
}

static void G_STR(Workstation &w) {
    PROT_SET_WIND(w, " Расчет  функции  ослабления  цилиндрического  источника", 40);
    Tool tool(w, gMember);
    PROT_G(tool);
}

void BREMSS_START(Workstation &w) { w.run.start(bremssMember, BREMSS_STR); }
void XRAYS_START(Workstation &w) { w.run.start(xraysMember, XRAYS_STR); }
void G_START(Workstation &w) { w.run.start(gMember, G_STR); }
void VEMTRA_START(Workstation &w) {
    w.run.start(vemtraMember,
                [](Workstation &w) { runCompanion(w, "VEMTRA_STR) vemtra_nam= ", "PROTECT/VEMTRA/vemtra"); });
}
void PROT_GEOMS() { ui::Dialog(192).show(); }
