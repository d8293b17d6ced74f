#include "physics/straggling.h"
#include "physics/particle.h"
#include "tables/straggling.h"
#include <algorithm>
#include <cmath>

namespace {

/// ln x of the table's rows. The distribution changes its form at x = 0.1, which therefore stands twice.
constexpr double rows[] = {-6.908, -4.605, -3.912, -3.219, -2.659, -2.303, -2.303, -1.61, -0.917, 0, 1.386, 2.303};

double correction(int NP, double E, bool gains) {
    if (NP == Particle::proton) return E >= 50 ? 1 : gains ? 1.05 : 1.065;
    return E < 3 ? (gains ? 1.05 : 0.95) : E < 5 ? (gains ? 1.03 : 0.97) : 1;
}

} // namespace

double ELOSS(double x, int NP, double E, Random &random) {
    x = std::max(x, 1e-10);
    double logX = std::log(x);
    double at = x < 0.001 ? -6.9 : x > 10 ? 2.29 : logX;
    int i = 0;
    while (i < 10 && at >= rows[i + 1]) ++i;
    double part = (at - rows[i]) / (rows[i + 1] - rows[i]);

    double r = random.RANDD(), place = r < 0.9 ? 40 * r : 100 * (r - 0.9) + 36;
    int k = std::min(int(place), 45);
    double rest = place - k;
    auto quantile = [&](int row) {
        const double *value = tables::straggling[row] + k;
        return value[0] + rest * (value[1] - value[0]);
    };
    double q = quantile(i) + part * (quantile(i + 1) - quantile(i));
    double loss = i < 6 ? x * (q + logX) : std::sqrt(x) * q;
    return loss * correction(NP, E, loss < 0);
}
