// uses: numerics
#include "shell/numerics/random.h"
#include <gtest/gtest.h>
#include <random>

TEST(Random, StartsWithTheKnownValuesAndRefills) {
    Random random;
    EXPECT_NEAR(random.RANDD(), 1.34923e-11, 1e-16);
    EXPECT_NEAR(random.RANDD(), 0.479484532, 1e-9);
    EXPECT_NEAR(random.RANDD(), 0.353156592, 1e-9);

    Mcg59 stream(7777777);
    for (int i = 0; i < 3; ++i) stream();
    for (int i = 3; i < 5000; ++i) ASSERT_EQ(random.RANDD(), stream());
}

TEST(Random, PairsAreTheMersenneTwister) {
    Random random(1);
    std::mt19937 twister(7777777);
    for (int i = 0; i < 5000; ++i) {
        double a, b;
        random.RAND2(a, b);
        ASSERT_EQ(a, twister() * 0x1p-32);
        ASSERT_EQ(b, twister() * 0x1p-32);
    }
}

TEST(Random, PairsAreUniformAndFollowTheStartPoint) {
    Random random(1), other(13);
    double a, b, c, d, sum = 0;
    other.RAND2(c, d);
    random.RAND2(a, b);
    EXPECT_NE(a, c);
    for (int i = 0; i < 100000; ++i) {
        random.RAND2(a, b);
        ASSERT_TRUE(a >= 0 && a < 1 && b >= 0 && b < 1);
        sum += a * b;
    }
    EXPECT_NEAR(sum / 100000, 0.25, 0.003);
}

TEST(Random, StartPointCountsFromTheNextCreationOn) {
    Random random;
    double first = random.RANDD();
    random.N_START += 5, random.N_START += 7;
    Mcg59 going(7777777), moved(7777789);
    going();
    EXPECT_EQ(random.RANDD(), going()) << "a kept stream goes on";
    random.reset();
    EXPECT_EQ(random.RANDD(), moved());
    random.N_START = 1, random.reset();
    EXPECT_EQ(random.RANDD(), first);
}
