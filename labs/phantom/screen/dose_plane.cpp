#include "labs/phantom/screen/dose_plane.h"
#include "platform/text.h"
#include "shell/texts.h"

void DosePlane::draw(const std::vector<int> &colours, const DosePalette &palette) const {
    ui::Batch together;
    inSpace ? relief.drawFrame() : map.drawFrame();
    if (colours.empty()) {
        ui::setFont(font::small);
        COLTEXTG(12, map.x0 + (inSpace ? 200 : 10), top() + (inSpace ? -5 : 10), "There are no data for this layer!");
        ui::setFont(font::text);
        return;
    }
    if (inSpace) return relief.fill(colours, palette);
    map.fill(colours, palette);
    map.drawGrid();
}
