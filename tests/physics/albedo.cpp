// uses: lab_albedo pencil_beam
// The physics of the ALBEDO lab without its window.
#include "labs/albedo/steps.h"
#include "platform/files/log.h"
#include "tests/pencil_beam.h"
#include <gtest/gtest.h>

namespace {

enum Substance { water = 2, concrete = 3, aluminium = 13, lead = 24 };

const Matter &matter() { return shippedMatter("dat1demo"); }

AlbedoTask taskOf(int NP, double E0, std::vector<AlbedoLayer> layers) {
    AlbedoTask task;
    task.source.NP0 = NP, task.source.E0 = task.EMAX_SP = task.EMAX_SP_D = E0;
    task.cutoffs = {0.01, 0.005, 0.01};
    task.LZ = int(layers.size());
    std::copy(layers.begin(), layers.end(), task.layers.begin());
    task.widen(AlbedoTask::first);
    return task;
}

AlbedoScores calculate(const AlbedoTask &task, std::int64_t NISTM) {
    Random random;
    Log log;
    Transport t(matter(), random, log);
    AlbedoScores scores(task, matter());
    AlbedoHistories run(scores, t);
    run.stops = [&] { return t.NIST > NISTM; };
    EXPECT_FALSE(runHistories(run, t));
    return scores;
}

} // namespace

TEST(Albedo, PublishedValues) {
    struct {
        int NP;
        double E0;
        AlbedoLayer layer;
        AlbedoQuantity quantity;
        double value, band;
        int histories;
    } const cases[] = {
        {Particle::electron, 1, {aluminium, 0, 0.3}, byNumber, 0.098, 0.05, 40000},
        {Particle::electron, 1, {lead, 0, 0.08}, byNumber, 0.46, 0.15, 10000},
        {Particle::electron, 0.1, {aluminium, 0, 0.01}, byNumber, 0.13, 0.15, 20000},
        {Particle::electron, 0.1, {lead, 0, 0.003}, byNumber, 0.50, 0.15, 10000},
        {Particle::photon, 1, {concrete, 0, 33}, byNumber, 0.219, 0.05, 200000},
        {Particle::photon, 1, {concrete, 0, 33}, byDose, 0.085, 0.05, 200000},
        {Particle::photon, 1, {water, 0, 10}, byNumber, 0.1649, 0.03, 200000},
    };
    for (auto &[NP, E0, layer, quantity, value, band, histories] : cases) {
        AlbedoScores scores = calculate(taskOf(NP, E0, {layer}), histories);
        Estimate albedo = scores.albedo(NP, quantity, AlbedoTask::NZRI - 1);
        EXPECT_NEAR(albedo.value / value, 1, band)
            << "substance " << layer.NV << ", " << E0 << " MeV, +- " << albedo.error;
    }
}
