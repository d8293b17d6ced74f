#include "labs/phantom/screen/dose_axis.h"
#include "platform/files/records.h"
#include <span>

DoseAxis doseAxis(double mm, Regions::Plane plane) {
    struct Row {
        double upTo, step;
        int ticks;
        bool open = false; // an axis of just this length belongs to the next row
    };
    static constexpr Row YX[] = {{1.2, 0.2, 6},  {1.4, 0.2, 7}, {1.6, 0.2, 8}, {1.8, 0.2, 9},
                                 {2.0, 0.2, 10}, {2.1, 0.3, 7}, {2.4, 0.3, 8}, {2.5, 0.3, 9, true}};
    static constexpr Row YZ[] = {{1.2, 0.2, 6},        {1.4, 0.2, 7},       {1.6, 0.2, 8, true}, {1.8, 0.2, 9, true},
                                 {2.0, 0.2, 10, true}, {2.2, 0.3, 7, true}, {2.4, 0.3, 8, true}, {2.5, 0.3, 9, true}};
    constexpr double near = 1e-6; // rounding decides nothing
    DoseAxis axis;
    double C = mm;
    for (; C <= 1 + near; C *= 10) --axis.power;
    for (; C > 10 * (1 + near); C /= 10) ++axis.power;
    for (const Row &row : std::span<const Row>(plane == Regions::YX ? YX : YZ))
        if (row.open ? C < row.upTo * (1 - near) : C <= row.upTo * (1 + near)) {
            axis.step = row.step, axis.ticks = row.ticks;
            return axis;
        }
    int I = int(std::lround(C));
    axis.step = I <= 5 ? 0.5 : 1, axis.ticks = I <= 5 ? 2 * I : I;
    return axis;
}

void DoseAxis::mark(double end, double pixelsPerMm, double room,
                    const std::function<void(double, const std::string &, bool)> &draw) const {
    const double unit = std::pow(10., power), apart = step * unit * pixelsPerMm;
    int every = 1;
    while (every < ticks && every * apart < room) ++every;
    for (int k = every; k <= ticks && k * step * unit <= end * (1 + 1e-6); k += every) {
        const double value = k * step;
        draw(value * unit, step < 1 ? formatted("(F3.1)", value) : std::to_string(std::lround(value)), k == ticks);
    }
}
