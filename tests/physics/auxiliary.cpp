// uses: physics
#include "physics/auxiliary.h"
#include "tests/substances.h"
#include <gtest/gtest.h>

// As many particles come to rest without a hard collision as the mean number of these allows.
TEST(Auxiliary, PathsEndAtTheNextHardCollision) {
    Random random;
    auto constants = calculate(taskOf({{element(13)}}, 4), {CPM, CLDP, SKK_DANN, SIEKL, FGS, GS});
    Matter matter(*constants);
    auto unhurt = [](auto draw, double lowest) {
        int n = 50000, count = 0;
        for (int i = 0; i < n; ++i) {
            HardPath path = draw();
            EXPECT_GE(path.S, 0);
            EXPECT_LE(path.S, path.R1);
            count += path.EKS <= lowest;
        }
        return count / double(n);
    };
    for (int NP : {Particle::electron, Particle::positron, Particle::proton}) {
        const ChargedTable &table = matter[1].charged(NP);
        double E = NP == Particle::proton ? 4 : 0.05, mean = table.at(E, matter.gridIndex(E))(&ChargedRow::way);
        EXPECT_NEAR(unhurt([&] { return RPR(matter, NP, E, 1, random); }, matter.EMIN), std::exp(-mean), 0.01) << NP;
    }
    double E = constants->muon.energy[20], mean = constants->muon.opticalWay[0][20];
    EXPECT_NEAR(unhurt([&] { return RPRMU(*constants, E, 1, random); }, constants->muon.energy[0]), std::exp(-mean),
                0.01);
}

TEST(Auxiliary, MuonsKeepEnergyAndMomentumWhenTheyKnockOnElectrons) {
    Random random;
    auto momentum = [](double E, double M) { return std::sqrt(E * (E + 2 * M)); };
    for (double E : {50., 5000.})
        for (int i = 0; i < 1000; ++i) {
            KnockOn k = IONMU(E, 0.01, random);
            EXPECT_NEAR(k.delta + k.rest, E, 1e-9 * E);
            double ahead = momentum(k.delta, electronMass) * k.cosDelta + momentum(k.rest, muonMass) * k.cosProjectile;
            EXPECT_NEAR(ahead / momentum(E, muonMass), 1, 1e-5);
        }
}

TEST(Auxiliary, APathThatTurnsFallsShortAhead) {
    Random random;
    Particle p;
    double ahead = 0, shortening = 0, n = 100000, CA = 0.6;
    for (int i = 0; i < n; ++i) ahead += RTES1(p, 2, CA, random).Z / n, shortening += ZDISP(1 - CA, random) / n;
    EXPECT_NEAR(ahead, 1 + CA, 0.005);
    EXPECT_NEAR(ahead, 2 * (1 - shortening), 0.01);
}

TEST(Auxiliary, ComparisonTellsAHistogramOfTheCurveFromAnother) {
    std::vector<double> x, curve, edges, same, other;
    for (int i = 0; i <= 100; ++i) x.push_back(i / 20.), curve.push_back(std::exp(-x.back()));
    for (int i = 0; i <= 25; ++i) edges.push_back(i / 5.);
    for (int i = 0; i < 25; ++i) {
        same.push_back(std::exp(-edges[std::size_t(i)]) - std::exp(-edges[std::size_t(i) + 1]));
        other.push_back(i < 12 ? 0.1 : 1);
    }
    DistributionTest test;
    int likely = 0, alike = 0, n = 1000;
    for (int i = 0; i < n; ++i) {
        likely += test.KRKS22(x, curve, edges, same)->probability > 0.01;
        alike += test.KRKS22(x, curve, edges, other)->probability > 0.01;
    }
    EXPECT_GT(likely, 0.96 * n);
    EXPECT_LT(alike, 0.05 * n);
    EXPECT_EQ(test.KRKS22(x, curve, edges, same)->bins, 25);
    EXPECT_FALSE(test.KRKS22(x, curve, std::span(edges).first(5), std::span(same).first(4)));
}

TEST(Auxiliary, DeflectionsAreNormal) {
    Random random;
    double square = 0, n = 100000;
    for (int i = 0; i < n; ++i) square += std::pow(KRP(13, 4, random), 2) / n;
    EXPECT_NEAR(square, std::pow(13, 0.6667) * 0.0031265 * 2, 0.03 * square);
}
