// The measures of the dose pictures in the log: pixels of the window, mm of the detector.
#pragma once
#include "labs/phantom/screen/dose_relief.h"
#include <optional>

class Log;

struct PlaneMarks {
    Position isocentre, focus; // in the detector, mm
};
/// Of a map (PHAN_GRXY1, PHAN_GRYZ1), with what lies in the plane of the regions; of a relief; and what the pictures of
/// both planes have in common.
void writeMap(Log &log, const DoseMap &map, const std::optional<PlaneMarks> &marks);
void writeRelief(Log &log, const DoseRelief &relief);
void writeFrame(Log &log, const DoseMap &map);
void writeDoseAxis(Log &log, const DoseRelief &relief);
