/*
 * Draws and sums that stand beside the transport. The path routines take a random amount off the
 * optical way and read range and energy where the rest is found. The distribution test makes
 * cumulative shares of a curve and a histogram on their common range, draws 20 values from each
 * and compares the running counts.
 */
#include "physics/auxiliary.h"
#include "physics/lookup.h"
#include "platform/files/log.h"
#include "shell/numerics/interpolation.h"
#include <algorithm>
#include <array>
#include <vector>

HardPath RPR(const Matter &matter, int NP, double E, int NB, Random &random) {
    const ChargedTable &table = matter[NB].charged(NP);
    ChargedPoint from = table.at(E, matter.gridIndex(E));
    // The logarithm is minus a random number of mean free paths, so the way left belongs to a
    // lower energy; the range lost in between is the path.
    ChargedPoint to = table.atWay(from(&ChargedRow::way) + std::log(1 - random.RANDD()));
    double R1 = from(&ChargedRow::Rn);
    return {R1, R1 - to(&ChargedRow::Rn), to(&ChargedRow::E)};
}

HardPath RPRMU(const Constants &constants, double E, int NB, Random &random) {
    const MuonTables &muon = constants.muon;
    const Column &range = muon.range[NB - 1], &way = muon.opticalWay[NB - 1];
    // NB counts substances from 1, the columns from 0. E must lie inside muon.energy, where LINTX
    // has a value.
    double R1 = *LINTX(E, muon.energy, range), left = *LINTX(E, muon.energy, way) + std::log(1 - random.RANDD());
    if (left <= 0) return {R1, R1 - range[0], muon.energy[0]}; // it comes to rest before
    return {R1, R1 - *LINTX(left, way, range), *LINTX(left, way, muon.energy)};
}

double SKK_E(Transport &t, int NB) {
    using enum ElectronQuantity;
    int NP = t.particle.NP;
    if (NP == Particle::electron || NP == Particle::positron)
        return QUIPL(t, 1, electronColumn(NP == Particle::electron ? stepElectron : stepPositron, NB), t.particle.E);
    t.log.line("[SKK_E] ОШИБКА В NP! SKK_E=0 NB,NP:", NB, NP);
    return 0;
}

double KRP(double Z, double x, Random &random) {
    double normal, unused;
    // The deflection has a sign. The second number of the pair is dropped, so nothing carries over
    // to the next call.
    random.normalPair(normal, unused);
    return std::sqrt(std::pow(Z, 0.6667) * 0.0031265 * std::sqrt(x)) * normal;
}

double photoabsorptionSum(const Constants &constants, double E, int first, int last) {
    double sum = 0;
    // Slots count from 1 and `last` is included: 1 to 3 reads elements 0, 1 and 2.
    for (int i = first - 1; i < last; ++i) {
        auto [Z, A, share] = constants.element[i];
        double L = std::log(Z), F = 1 + L * L * (0.01481 - 0.000788 * L);
        // Heavier elements count at any E; the light ones follow a plain power law and add nothing
        // from electronMass upwards.
        if (Z > 10.5)
            sum +=
                6 * std::pow(0.01 * Z, 5) / A * F * share / (E * E * E) *
                ((1.6268 - 0.0027 * Z) / (1 + 0.04173 * Z) * E * E + (1.5274 - 0.000511 * Z) / (1 + 0.01027 * Z) * E +
                 (1.133 - 0.002177 * Z) / (1 + 0.02013 * Z) / std::sqrt(E) - 0.095 / E);
        else if (E < electronMass)
            sum += share / A * F * 278 * std::pow(Z / 137, 5) * std::pow(electronMass / E, 3.5);
    }
    return sum;
}

double DistributionTest::draw() {
    // The product wraps modulo 2^32, which the mask cuts to modulo 2^31 without loss. An odd state
    // times an odd factor stays odd, so it never becomes 0 and the draw lies strictly between 0
    // and 1.
    state = state * 1220703125u & 0x7fffffffu;
    return state * 0x1p-31;
}

namespace {

struct Distribution {
    std::vector<double> x, part; // part: share of the whole below x

    double quantile(double p) const { return LINTX(p, part, x).value_or(x.back()); }
};

/// A curve between two arguments, by trapezoids.
Distribution curve(std::span<const double> x, std::span<const double> y, double from, double to) {
    std::vector<double> at{from};
    for (double value : x)
        if (value > from && value < to) at.push_back(value);
    at.push_back(to);
    Distribution d{at, {0}};
    for (std::size_t i = 1; i < at.size(); ++i)
        d.part.push_back(d.part.back() + (*LINTX(at[i], x, y) + *LINTX(at[i - 1], x, y)) / 2 * (at[i] - at[i - 1]));
    // back() is divided last, so the other shares still see the whole total, which must not be 0.
    for (double &part : d.part) part /= d.part.back();
    return d;
}

/// A histogram between two arguments; empty bins join a neighbour while more than four are left.
Distribution histogram(std::span<const double> edges, std::span<const double> values, double from, double to) {
    struct Bin {
        double low, high, content;
    };
    std::vector<Bin> bins;
    for (std::size_t i = 0; i < values.size(); ++i) {
        // A bin cut by the range keeps content in proportion to the width left.
        double low = std::max(from, edges[i]), high = std::min(to, edges[i + 1]);
        if (low < high) bins.push_back({low, high, values[i] * (high - low)});
    }
    for (std::size_t i = 0; i < bins.size() && bins.size() > 4;) {
        if (bins[i].content >= 1e-10 * (bins[i].high - bins[i].low)) {
            ++i;
            continue;
        }
        // An empty bin gives its width to the left neighbour, the first one to the right. i stays,
        // since erase moves the next bin to this place.
        std::size_t other = i ? i - 1 : 1;
        bins[other].low = std::min(bins[other].low, bins[i].low);
        bins[other].high = std::max(bins[other].high, bins[i].high);
        bins.erase(bins.begin() + std::ptrdiff_t(i));
    }
    Distribution d{{from}, {0}};
    for (const Bin &bin : bins) d.x.push_back(bin.high), d.part.push_back(d.part.back() + bin.content);
    for (double &part : d.part) part /= d.part.back();
    return d;
}

} // namespace

std::optional<DistributionTest::Result> DistributionTest::KRKS22(std::span<const double> XA, std::span<const double> YA,
                                                                 std::span<const double> XB,
                                                                 std::span<const double> YB) {
    double from = std::max(XA.front(), XB.front()), to = std::min(XA.back(), XB.back());
    if (!(from < to)) return {};
    Distribution b = histogram(XB, YB, from, to);
    int bins = int(b.x.size()) - 1;
    // Joining stops at four bins, so a histogram with too few filled ones ends here, before draw()
    // has moved the state.
    if (bins <= 4 || bins > 50) return {};
    Distribution a = curve(XA, YA, from, to);

    std::array<std::pair<double, int>, 40> sample; // value, +1 for the histogram's and -1 for the curve's
    for (std::size_t i = 0; i < 20; ++i) {
        sample[2 * i] = {a.quantile(draw()), -1};
        sample[2 * i + 1] = {b.quantile(draw()), 1};
    }
    std::ranges::sort(sample);
    int difference = 0, statistic = 0;
    // In order of value the signs add up to the difference of the counts so far: -1, -1, +1 runs
    // through -1, -2, -1 and gives 2.
    for (auto [x, sign] : sample) difference += sign, statistic = std::max(statistic, std::abs(difference));

    constexpr std::array grid{7., 8., 9., 10., 11., 12., 13.};
    constexpr std::array chance{0.1745, 0.0811, 0.0335, 0.0123, 0.004, 0.0011, 0.0003};
    double probability = statistic < 7 ? 0.15 : statistic > 13 ? 0 : *LINTX(double(statistic), grid, chance);
    return Result{probability, bins, statistic};
}
