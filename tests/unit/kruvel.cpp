// uses: kruvel_experiment
#include "kruvel/report.h"
#include <gtest/gtest.h>
#include <cmath>

TEST(Kruvel, LatticeHoldsTheDisc) {
    int hits = 0;
    for (int rx = 0; rx < 500; ++rx)
        for (int ry = 0; ry < 500; ++ry) hits += Point{rx, ry}.hit();
    EXPECT_EQ(hits, 196319);
}

TEST(Kruvel, StatedErrorIsTheSpreadOfTheAreas) {
    const double limit = 9 * 4 * 196319 / 250000.0; // area of radius 3 on the lattice
    for (int points : {100, 10000}) {
        double squares = 0;
        const int experiments = 400;
        for (int seed = 0; seed < experiments; ++seed) {
            Experiment experiment(3, std::uint64_t(seed));
            experiment.FormCalc(points);
            squares += std::pow((experiment.area() - limit) / experiment.error(), 2);
        }
        EXPECT_NEAR(std::sqrt(squares / experiments), 1, 0.15) << points << " points";
    }
}

TEST(Kruvel, CountsAllPointsAndListsTheFirst) {
    Experiment experiment(1, 7);
    EXPECT_EQ(experiment.FormCalc(0).size(), 1u);
    experiment.FormCalc(100000);
    EXPECT_EQ(experiment.TotalN, 100001);
    EXPECT_EQ(experiment.listed.size(), 30000u);
    EXPECT_NEAR(experiment.area(), 3.1411, 0.026);
    EXPECT_EQ(experiment.coordinate(0), -1);
    EXPECT_EQ(experiment.coordinate(499), 0.996);
    EXPECT_EQ(Experiment(2000000000).coordinate(0), -2e9);
}

TEST(Kruvel, SaysWhatItKnowsOfTheArea) {
    const struct {
        int R, points, hits;
        const char *text;
    } cases[] = {
        {1, 4, 3, "3 +- 1 (+- 33,333 %);"},
        {10, 300, 247, "329,333 +- 8,822 (+- 2,678 %);"},
        {1, 4000000, 3141592, "3,14159 +- 0,00082 (+- 0,026 %);"},
        {2000000000, 4, 3, "12000000000000000000 +- 4000000000000000000 (+- 33,333 %);"},
        {5, 1, 1, "100 (по одной точке погрешность не оценить);"},
        {5, 9, 0, "0 (пока ни одного попадания);"},
        {5, 9, 9, "100 (пока ни одного промаха);"},
        {0, 9, 9, "0 (круг нулевого радиуса);"},
    };
    for (const auto &c : cases) {
        Experiment experiment(c.R);
        experiment.TotalN = c.points;
        experiment.HitN = c.hits;
        EXPECT_EQ(resultText(experiment).toStdString(), c.text);
    }
}
