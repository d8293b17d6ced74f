// uses: physics
#include "physics/auxiliary.h"
#include <gtest/gtest.h>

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
    EXPECT_NEAR(square, std::pow(13, 0.6667) * 0.0031265 * 2, 0.02 * square);
}
