// uses: lab_bf pencil_beam
// The physics of the BF lab without its window.
#include "labs/bf/results.h"
#include "labs/bf/steps.h"
#include "labs/bf/unscattered.h"
#include "platform/files/log.h"
#include "tests/pencil_beam.h"
#include <gtest/gtest.h>

namespace {

enum Substance { water = 2, aluminium = 13, lead = 24 };

const Matter &matter() { return shippedMatter("dat1demo"); }

/// Mean free paths of one substance or two, in layers.
BfTask taskOf(int NTGEOM, double E0, std::vector<BfSubstance> substances) {
    BfTask task;
    task.source.E0 = E0, task.NTGEOM = NTGEOM, task.LZ = int(substances.size());
    for (std::size_t s = 0; s < substances.size(); ++s) task.substances[s].NV = substances[s].NV;
    presetSubstances(task, matter());
    for (std::size_t s = 0; s < substances.size(); ++s) {
        BfSubstance &substance = task.substances[s];
        substance.DSP = substances[s].DSP, substance.NSL = substances[s].NSL;
        substance.DZ = substance.DSP * substance.L0PH;
    }
    task.Rmax = task.Rdet = 10 * task.thickness();
    return task;
}
BfSubstance layers(int NV, double DSP, int NSL) { return {.NV = NV, .DSP = DSP, .NSL = NSL}; }

std::vector<BfResult> calculate(const BfTask &task, std::int64_t NISTM) {
    Random random;
    Log log;
    std::vector<BfResult> results;
    for (const BfDepth &depth : depthsOf(task)) {
        auto found = unscatteredAt(depth, task, matter(), random, log, [](auto) { return true; });
        EXPECT_EQ(found.trouble, Unscattered::none);
        results.push_back({.depth = depth, .unscattered = found.values});
    }
    std::size_t together = task.NTGEOM == BfTask::barrier ? 1 : results.size();
    for (std::size_t k = 0; k < results.size(); k += together) {
        Transport t(matter(), random, log);
        BfHistories run(task, std::span(results).subspan(k, together), t);
        run.stops = [&] { return t.NIST > NISTM; };
        EXPECT_FALSE(runHistories(run, t));
        for (std::size_t i = 0; i < together; ++i) results[k + i].update(run.scattered(i));
    }
    return results;
}

void expectFactor(const BfResult &result, Quantity quantity, double B) {
    EXPECT_NEAR(result.B[quantity].value / B, 1, 0.03) << "at " << result.depth.DSP << " mean free paths";
}

} // namespace

TEST(Buildup, AluminiumBarrier) {
    auto results = calculate(taskOf(BfTask::barrier, 1, {layers(aluminium, 4, 2)}), 300000);
    ASSERT_EQ(results.size(), 2u);
    EXPECT_NEAR(results[0].unscattered[byNumber].value, 0.13534, 1e-5);
    EXPECT_NEAR(results[1].unscattered[byNumber].value, 0.018316, 1e-6);
    EXPECT_EQ(results[1].unscattered[byEnergy].error, 0);
    expectFactor(results[0], byEnergy, 2.53), expectFactor(results[0], byDose, 2.57);
    expectFactor(results[1], byEnergy, 4.33), expectFactor(results[1], byDose, 4.41);
}

// Exposure buildup of a plane source in an infinite medium of water.
TEST(Buildup, SemiInfiniteWater) {
    auto results = calculate(taskOf(BfTask::semiInfinite, 1, {layers(water, 4, 4)}), 300000);
    ASSERT_EQ(results.size(), 5u); // the first plane lies near the surface
    expectFactor(results[1], byDose, 2.12);
    expectFactor(results[2], byDose, 3.23);
    expectFactor(results[4], byDose, 5.75);
}

// Splitting, roulette and stretched paths change errors, never means; neither does the cut of a barrier into layers.
TEST(Buildup, WeightsChangeNoMeans) {
    BfTask task = taskOf(BfTask::barrier, 1, {layers(aluminium, 4, 1), layers(lead, 3, 1)});
    task.MDG_MAX = 0;
    BfResult whole = calculate(task, 100000).back();
    task.MDG_MAX = 5;
    BfResult split = calculate(task, 100000).back();
    for (std::size_t q : {byEnergy, byDose}) {
        Estimate a = whole.scattered[q], b = split.scattered[q];
        EXPECT_LT(std::abs(a.value - b.value), 4 * std::hypot(a.error, b.error) + 0.02 * a.value);
        EXPECT_LT(a.error, 0.05 * a.value);
    }
}

TEST(Buildup, Depths) {
    auto depths = depthsOf(taskOf(BfTask::semiInfinite, 1, {layers(water, 19, 19)}));
    EXPECT_EQ(depths.size(), 20u);
    EXPECT_EQ(depths[0].DSP, 0.01);
    depths = depthsOf(taskOf(BfTask::semiInfinite, 1, {layers(water, 10, 12), layers(lead, 16, 8)}));
    EXPECT_EQ(depths.size(), 20u);
    EXPECT_NEAR(depths[0].DSP, 10. / 12, 1e-12);
    EXPECT_NEAR(depths[12].DSP, 12, 1e-12);
    EXPECT_EQ(depths[12].substance, 1);
}

TEST(Buildup, AxesFitTheFactors) {
    struct {
        double largest, from, to;
    } const cases[] = {{1.8, 1, 2}, {2.5, 1, 3}, {9, 1, 10}, {10, 0, 12}, {95, 0, 100}, {150, 0, 3}};
    for (auto [largest, from, to] : cases) {
        AxisRange y = factorAxis(largest, 600);
        EXPECT_EQ(y.from, from) << largest;
        EXPECT_NEAR(y.to, to, 0.01) << largest;
    }
    EXPECT_EQ(factorAxis(150, 600).axis.decades, 3);
    AxisRange x = depthAxis(13, 600);
    EXPECT_NEAR(x.to, 14.35, 1e-9);
    EXPECT_EQ(x.axis.step, 1.5);
}
