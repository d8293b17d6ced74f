// uses: physics
#include "physics/history.h"
#include "physics/tally.h"
#include "tests/bare_lab.h"
#include <gtest/gtest.h>

namespace {

/// A lab whose photons each set free what the test wants.
struct TestLab : BareLab, HistoryLab {
    ZoneGrid zone;
    Tally tally{1};
    std::int64_t histories = 1000;
    int failEvery = 0, steps = 0, particles = 1, placeless = 0;

    TestLab()
        : HistoryLab{zone} {}
    bool begin(Transport &t) { return t.NIST <= histories; }
    bool emit(Transport &t) {
        t.particle = {};
        t.particle.E = 2;
        if (t.NIST == placeless && t.emitted == particles - 1) throw LabStop("no place");
        return t.emitted < particles;
    }
    int photon(Transport &t) { // gives an electron of half its energy, down to 0.25 MeV
        ++steps;
        tally.add(0, 1);
        if (failEvery && steps % failEvery == 0) return historyFailed;
        if (t.particle.E < 0.3) return 20;
        t.secondary = t.particle;
        t.secondary.E = t.particle.E /= 2;
        t.secondary.NP = Particle::electron;
        return secondaryWaits;
    }
    int electron(Transport &) { return 20; }
    int proton(Transport &) { return 20; }
    void keep(Transport &) { tally.keep(); }
    void discard(Transport &) { tally.discard(); }
};

} // namespace

TEST(Histories, AFailedHistoryLeavesNoTraceAndIsRepeated) {
    TestLab lab;
    lab.failEvery = 7;
    EXPECT_FALSE(runHistories(lab, lab.t));
    EXPECT_EQ(lab.t.NIST, 1000);
    EXPECT_EQ(lab.tally.sum(0), 4000) << "four photon steps in every whole history";
    EXPECT_EQ(lab.tally.error(0, 1000), 0);
    EXPECT_EQ(lab.t.KSBOJ, lab.steps / 7);
    EXPECT_TRUE(lab.t.stores.empty());
}

static constexpr std::size_t first(std::size_t) { return 0; }

TEST(Histories, ARowOfPlacesIsKeptAsSinglePlacesAre) {
    RowTally<3, first> row(5);
    Tally places(15);
    for (int history = 0; history < 40; ++history) {
        for (int place : {history % 5, history % 3, 1})
            for (int i = 0; i < 3; ++i) {
                const double value = 1 + i * history;
                row.reached(place), row[place][std::size_t(i)] += value;
                places.add(std::size_t(3 * place + i), value);
            }
        if (history % 4 == 3)
            row.discard(), places.discard();
        else
            row.keep(), places.keep();
    }
    for (std::size_t k = 0; k < 15; ++k) {
        const HistorySum sum = row.sum(int(k / 3), k % 3);
        EXPECT_EQ(sum.sum, places.sum(k));
        EXPECT_EQ(sum.error(30), places.error(k, 30));
    }
}

// Particles of light weight are soft and rarely arrive: the errors are those that many runs show.
TEST(Histories, ErrorsAreThoseOfManyRuns) {
    enum Result { weighted, inRow, meanEnergy, results };
    constexpr int runs = 2000, histories = 100;
    Random random;
    double sum[results]{}, square[results]{}, variance[results]{};
    for (int run = 0; run < runs; ++run) {
        Tally tally(2);
        tally.weigh(0);
        RowTally<2, first> row(1, true);
        for (int history = 0; history < histories; ++history) {
            const double E = random.RANDD(), Q = 2 * E;
            tally.add(0, Q);
            if (random.RANDD() < E) tally.add(1, Q), row.reached(0), row[0][0] += Q, row[0][1] += E * Q;
            row.keep(Q), tally.keep();
        }
        const HistorySum weights = tally[0];
        const double found[] = {tally.mean(1, weights.sum), row.sum(0, 1).mean(weights.sum),
                                row.sum(0, 1).sum / row.sum(0, 0).sum},
                     errors[] = {tally.errorPerWeight(1, weights.sum), row.error(0, 1, weights), row.meanError(0, 1)};
        for (int i = 0; i < results; ++i)
            sum[i] += found[i], square[i] += found[i] * found[i], variance[i] += errors[i] * errors[i];
    }
    for (int i = 0; i < results; ++i) EXPECT_NEAR(variance[i] / (square[i] - sum[i] * sum[i] / runs), 1, 0.12) << i;
}

TEST(Histories, WhatIsAlwaysTheSameHasNoError) {
    for (int histories : {1000, 3'000'000}) {
        HistorySum sum, other;
        double product = 0;
        for (int i = 0; i < histories; ++i)
            sum.sum += 1.3, sum.square += 1.3 * 1.3, other.sum += 1, other.square += 1, product += 1.3;
        EXPECT_EQ(sum.error(histories), 0) << histories;
        EXPECT_EQ(sum.errorPer(other, product), 0) << histories;
    }
}

TEST(Histories, ASourceWithoutAPlaceEndsTheRunAfterTheHistoriesBefore) {
    TestLab lab;
    lab.particles = 2, lab.placeless = 5;
    auto trouble = runHistories(lab, lab.t);
    ASSERT_TRUE(trouble);
    EXPECT_EQ(trouble->what(), std::string("no place"));
    EXPECT_EQ(lab.t.NIST, 4);
    EXPECT_EQ(lab.tally.sum(0), 4 * 8);
}

TEST(Histories, AHundredFailuresInARowEndTheRun) {
    TestLab lab;
    lab.failEvery = 1;
    EXPECT_TRUE(runHistories(lab, lab.t)) << "to be told when the report is written";
    EXPECT_EQ(lab.steps, 100);
    EXPECT_EQ(lab.t.NIST, 0);
}

TEST(Histories, AnAvalancheEndsTheRun) {
    struct Avalanche : TestLab {
        int electron(Transport &t) { // each knocks out another one
            t.secondary = t.particle;
            return t.stores.SN.size() < 5 ? secondaryWaits : 20;
        }
    } lab;
    EXPECT_TRUE(runHistories(lab, lab.t));
    EXPECT_EQ(lab.t.NIST, 0);
    EXPECT_EQ(lab.tally.sum(0), 0) << "it leaves no trace";
    EXPECT_TRUE(lab.t.stores.empty());
}

TEST(Histories, OneHistoryMayHaveSeveralSourceParticles) {
    TestLab lab;
    lab.particles = 3;
    EXPECT_FALSE(runHistories(lab, lab.t));
    EXPECT_EQ(lab.tally.mean(0, 1000), 12);
}

TEST(Histories, TheWeakerParticleIsFollowedFirst) {
    struct {
        double E, E1, follows;
        int stored;
    } rows[] = {
        {1, 2, 1, 1},    {2, 1, 1, 1}, {1, 1, 1, 1}, // equal energies: the second one is followed
        {1e-6, 2, 2, 0},                             // next to nothing is dropped
        {1, 1e-6, 1, 0},
    };
    for (auto &r : rows) {
        TestLab lab;
        lab.t.particle.E = r.E, lab.t.secondary.E = r.E1;
        lab.t.secondary.NP = Particle::electron;
        EXPECT_EQ(ZAS_SN(lab.t), 0);
        EXPECT_EQ(lab.t.particle.E, r.follows);
        EXPECT_EQ(lab.t.particle.NP == Particle::electron, r.E >= r.E1 ? r.stored == 1 : r.stored == 0);
        EXPECT_EQ(lab.t.stores.SN.size(), r.stored);
    }
}

TEST(Histories, AFullStoreTellsWhatItRefuses) {
    TestLab lab;
    Transport &t = lab.t;
    t.particle.E = 1, t.secondary.E = 3, t.secondary.Q = 0.5;
    for (int i = 0; i < ParticleStore::room; ++i) EXPECT_EQ(ZAS_SN(t), 0);
    EXPECT_EQ(ZAS_SN(t), 1.5);
    EXPECT_EQ(t.stores.SN.size(), ParticleStore::room);
    EXPECT_EQ(t.particle.E, 1);
}

TEST(Histories, WhatIsTooWeakEndsWhereItStands) {
    constexpr int photon = Particle::photon, electron = Particle::electron, positron = Particle::positron;
    struct {
        int NP, NP1;
        double E, E1, Q;
        double follows, ended; // energies
        int stored;
    } rows[] = {
        {photon, electron, 0.5, 0.02, 1, 0.5, 0.02, 0},  // below its cut-off
        {photon, electron, 0.02, 0.5, 1, 0.02, 0, 1},    // photons have another one
        {photon, electron, 0.5, 0.2, 1e-9, 0.5, 0.2, 0}, // below the weight floor
        {electron, positron, 0.5, 0.02, 1, 0.02, 0, 1},  // has its photons still to send out
        {photon, electron, 0, 0.5, 1, 0.5, 0, 0},        // no photon at all
    };
    for (auto &r : rows) {
        TestLab lab;
        Transport &t = lab.t;
        t.EEL = 0.1, t.EGL = 0.01, t.QMIN = 1e-6;
        t.particle.NP = r.NP, t.particle.E = r.E, t.secondary.NP = r.NP1, t.secondary.E = r.E1;
        t.particle.Q = t.secondary.Q = r.Q;
        double ended = 0;
        storeOrEnd(t, [&](const Particle &p) { ended += p.E; });
        EXPECT_EQ(t.particle.E, r.follows);
        EXPECT_EQ(ended, r.ended);
        EXPECT_EQ(t.stores.SN.size(), r.stored);
        while (t.stores.SN.push(t.particle)) {}
        if (r.stored) storeOrEnd(t, [&](const Particle &p) { ended += p.E; });
        EXPECT_GE(ended, r.stored * 0.02) << "what finds no room ends, too";
    }
}
