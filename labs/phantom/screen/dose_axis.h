// An axis of the dose pictures: it is some round steps long.
#pragma once
#include "labs/phantom/zones/regions.h"
#include <cmath>
#include <functional>

struct DoseAxis {
    int power = 0, ticks = 0; // step and length are in 10^power mm
    double step = 0;
    double length() const { return ticks * step * std::pow(10., power); } // mm

    /// Calls draw(mm, label, whether it is the end of the axis) for ticks up to `end` mm: at equal steps, so that each
    /// label has `room` pixels.
    void mark(double end, double pixelsPerMm, double room,
              const std::function<void(double, const std::string &, bool)> &draw) const;
};

/// The axis for so many mm. From 5 to 10 steps long ones may end before the detector does.
DoseAxis doseAxis(double mm, Regions::Plane plane);
