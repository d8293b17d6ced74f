#include "labs/utility/window.h"
#include "platform/graphics.h"

void UTIL_SET_WIND(Workstation &w, const UtilityScreen &screen) {
    constexpr int white = 15, blue = 184;
    SET_WIND(w.window, {"UTIL_SET_WIND", screen.title, white}, w.log);
    w.window.MSG_BOX = screen.message;

    ui::Batch together;
    ui::setColour(blue); // the texts are made for a dark picture
    ui::rectangle(true, 0, 0, w.window.nxp, w.window.nyp);
    coverWindow(w.window, w.paths.orvant_path / screen.picture, screen.width, screen.height, w.log);
    const Box &box = screen.message;
    ui::setColour(white);
    ui::rectangle(true, box.x - 2, box.y - 1, box.x + box.width + 2, box.y + box.height + 1);
}
