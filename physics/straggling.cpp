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
constexpr int shift = 49;
std::uint64_t bits(double x) { return std::bit_cast<std::uint64_t>(x); }

/// Quantiles of the loss over x; one point more than the range needs, to interpolate at its end.
const auto losses = [] {
    std::array<std::array<float, quantiles>, 108> losses{};
    for (std::size_t j = 0; j < losses.size(); ++j) {
        double x = std::min(std::bit_cast<double>(bits(least) + (std::uint64_t(j) << shift)), most);
        double at = std::clamp(std::log(x), rows[0], rows[11]);
        int i = 0;
        while (i < 10 && at >= rows[i + 1]) ++i;
        double part = (at - rows[i]) / (rows[i + 1] - rows[i]);
        for (std::size_t k = 0; k < quantiles; ++k) {
            double low = tables::straggling[i][k], high = tables::straggling[i + 1][k], q = low + part * (high - low);
            losses[j][k] = float(i < 6 ? q + std::log(x) : q / std::sqrt(x));
        }
    }
    return losses;
}();

/// Factors for a loss above and below its mean.
std::array<double, 2> corrections(int NP, double E) {
    if (NP == Particle::proton) return E < 50 ? std::array{1.065, 1.05} : std::array{1., 1.};
    return E < 3 ? std::array{0.95, 1.05} : E < 5 ? std::array{0.97, 1.03} : std::array{1., 1.};
}

} // namespace

double ELOSS(double x, int NP, double E, Random &random) {
    std::uint64_t at = bits(std::clamp(x, least, most));
    const auto *row = &losses[(at - bits(least)) >> shift];
    double part = double(at & ((std::uint64_t(1) << shift) - 1)) / double(std::uint64_t(1) << shift);

    double r = random.RANDD(), place = std::max(40 * r, 100 * r - 54); // 0.9 and above lie closer
    std::size_t k = std::size_t(place);
    double rest = place - double(k);
    auto quantile = [&](const auto &row) { return row[k] + rest * (row[k + 1] - row[k]); };
    double low = quantile(row[0]), loss = x * (low + part * (quantile(row[1]) - low));
    if (x < least) loss = x > 0 ? loss + x * std::log(x / least) : 0;
    if (x > most) loss *= std::sqrt(most / x);
    return loss * corrections(NP, E)[loss < 0];
}
