#include "physics/displacement.h"
#include "physics/particle.h"
#include "tables/path_shortening.h"
#include <algorithm>
#include <cmath>

namespace {

/// Shortening of the way ahead for a deflection `ratio` times as large as the mean, both as 1 - cos theta.
double shortening(double ratio, Random &random) {
    constexpr double ratios[] = {0, 0.2, 0.4, 0.6, 0.8, 1.2, 1.6, 2.4, 3.2, 5};
    int i = 0;
    while (i < 8 && ratio > ratios[i + 1]) ++i;
    double part = (ratio - ratios[i]) / (ratios[i + 1] - ratios[i]);
    double r = random.RANDD(), place = r < 0.1 ? 50 * r : r < 0.9 ? 10 * r + 4 : 50 * (r - 0.9) + 13;
    int k = std::min(int(place), 17);
    auto quantile = [&](int row) {
        const double *value = tables::path_shortening[row] + k;
        return value[0] + (place - k) * (value[1] - value[0]);
    };
    return quantile(i) + part * (quantile(i + 1) - quantile(i));
}

double shorteningFactor(double E) { return E < 1 ? 0.97 : E < 2 ? 0.975 : E < 3 ? 0.98 : E < 5 ? 0.995 : 1; }

/// A correction over the length of the step, tabulated at none, half and all of the longest one.
double atLength(const std::array<float, 3> ChargedRow::*column, ChargedPoint at, double share) {
    std::size_t size = share > 0.5;
    double rest = std::min(2 * share - double(size), 1.);
    auto value = [&](std::size_t k) {
        double low = (at.row[0].*column)[k], high = (at.row[1].*column)[k];
        return low + at.part * (high - low);
    };
    return value(size) + rest * (value(size + 1) - value(size));
}

} // namespace

StepEnd RTES(const ChargedTable &table, ChargedPoint start, ChargedPoint end, const Direction &w, double S, double CA,
             Random &random) {
    Frame frame(w);
    Azimuth side = drawAzimuth(random);
    double sine = std::sqrt(std::max(1 - CA * CA, 0.));
    Direction turned = frame(CA, sine * side.CF, sine * side.SF);

    StepEnd straight{turned, w.WX * S, w.WY * S, w.WZ * S};
    double E = start(&ChargedRow::E), share = S / start(&ChargedRow::longest);
    double mean = start(&ChargedRow::turned) - end(&ChargedRow::turned);
    if (share < 0.001 || E < table.EMIGS || E > table.EMAGS || mean < 1e-5) return straight;

    double shorter = shortening((1 - CA) / mean, random) * shorteningFactor(E) * mean;
    double ahead = (start(&ChargedRow::pathFactor) - shorter * atLength(&ChargedRow::along, start, share)) * S;
    if (ahead < 0) return straight;
    double first, second, spread = 0.5774 * std::sqrt(mean);
    random.normalPair(first, second);
    double aside = 0.99 * atLength(&ChargedRow::aside, start, share) * S / 2;
    Direction way = frame(ahead, aside * (sine * side.CF + spread * first), aside * (sine * side.SF + spread * second));
    return {turned, way.WX, way.WY, way.WZ};
}

StepEnd RTESP(const ChargedTable &table, double E, const Direction &w, double S, double CA, Random &random) {
    Frame frame(w);
    Azimuth side = drawAzimuth(random);
    double sine = std::sqrt(std::max(1 - CA * CA, 0.));
    double tau = E / protonMass, root = tau * (2 + tau);
    double spread = std::sqrt(7.12e-7 * table.C7 * (1 + tau) * (1 + tau) / (root * root) * S / 6), first, second;
    random.normalPair(first, second);
    constexpr double factor = 1.007;
    Direction way = frame(factor * 0.498 * S * (1 + CA), factor * S / 2 * (sine * side.CF + spread * first),
                          factor * S / 2 * (sine * side.SF + spread * second));
    return {frame(CA, sine * side.CF, sine * side.SF), way.WX, way.WY, way.WZ};
}
