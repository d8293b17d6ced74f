#include "physics/straggling.h"
#include "physics/particle.h"
#include "tables/straggling.h"
#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {

/// ln x of the table's rows. The distribution changes its form at x = 0.1, which therefore stands twice.
constexpr double rows[] = {-6.908, -4.605, -3.912, -3.219, -2.659, -2.303, -2.303, -1.61, -0.917, 0, 1.386, 2.303};
constexpr std::size_t quantiles = std::size(tables::straggling[0]);

// Every step of a charged particle comes here, so the table is spread to eight points for each factor of 2 in x: the
// leading bits of x then name the interval, and no logarithm is needed.
constexpr double least = 0x1p-10, most = 10;
constexpr std::uint64_t cell = std::uint64_t(1) << 49; // of the mantissa
std::uint64_t bits(double x) { return std::bit_cast<std::uint64_t>(x); }

/// The share of steps that lose no more than quantile k.
double share(std::size_t k) { return k < 36 ? double(k) / 40 : double(k + 54) / 100; }

/// The tables' mean is not quite 0: losses above it and below it are scaled until they balance.
void balance(std::array<double, quantiles> &losses) {
    double above = 0, below = 0;
    for (std::size_t k = 0; k < quantiles; ++k) {
        double weight = share(std::min(k + 1, quantiles - 1)) - share(std::max<std::size_t>(k, 1) - 1);
        (losses[k] > 0 ? above : below) += weight * std::abs(losses[k]);
    }
    double factor = std::sqrt(below / above);
    for (double &loss : losses) loss *= loss > 0 ? factor : 1 / factor;
}

/// Quantiles of the loss over x; one point more than the range needs, to interpolate at its end.
const auto losses = [] {
    std::array<std::array<float, quantiles>, 108> losses{};
    for (std::size_t j = 0; j < losses.size(); ++j) {
        double x = std::min(std::bit_cast<double>(bits(least) + j * cell), most);
        double at = std::clamp(std::log(x), rows[0], rows[11]);
        int i = 0;
        while (i < 10 && at >= rows[i + 1]) ++i;
        double part = (at - rows[i]) / (rows[i + 1] - rows[i]);
        std::array<double, quantiles> row;
        for (std::size_t k = 0; k < quantiles; ++k) {
            double low = tables::straggling[i][k], high = tables::straggling[i + 1][k], q = low + part * (high - low);
            row[k] = i < 6 ? q + std::log(x) : q / std::sqrt(x);
        }
        balance(row);
        std::copy(row.begin(), row.end(), losses[j].begin());
    }
    return losses;
}();

} // namespace

double ELOSS(double x, double mean, int NP, double E, Random &random) {
    std::uint64_t at = bits(std::clamp(x, least, most)) - bits(least);
    const auto *row = &losses[at / cell];
    double part = double(std::int64_t(at % cell)) * (1. / double(cell));

    double r = random.RANDD(), place = std::max(40 * r, 100 * r - 54); // 0.9 and above lie closer
    int k = int(place);
    double rest = place - k;
    auto quantile = [&](const auto &distribution) {
        const float *value = distribution.data() + k;
        return value[0] + rest * (value[1] - value[0]);
    };
    double scale = x > most ? std::sqrt(x * most) : x;
    if (NP == Particle::proton && E < 50) scale *= 1.0575;
    double lowest = scale * (row[0][0] + part * (row[1][0] - row[0][0]));
    if (mean + lowest < 0) scale *= mean / -lowest;
    double low = quantile(row[0]);
    return scale * (low + part * (quantile(row[1]) - low));
}
