// uses: numerics
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include "shell/numerics/random.h"
#include "shell/numerics/random_test.h"
#include "tests/scratch.h"
#include <gtest/gtest.h>
#include <random>

constexpr double firstValue = 0.353156592;

TEST(Random, StartsWithTheKnownValuesAndRefills) {
    Random random;
    EXPECT_NEAR(random.RANDD(), firstValue, 1e-9);

    Mcg59 stream(7777777);
    for (int i = 0; i < 3; ++i) stream();
    for (int i = 3; i < 5000; ++i) ASSERT_EQ(random.RANDD(), stream());
}

TEST(Random, FirstValuesAreUniformOverTheStartPoints) {
    double sum = 0, squares = 0;
    for (int start = 1; start <= 1000; ++start) {
        const double value = Random(start).RANDD();
        sum += value / 1000, squares += value * value / 1000;
    }
    EXPECT_NEAR(sum, 0.5, 0.04);
    EXPECT_NEAR(squares, 1 / 3., 0.04);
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
    for (int i = 0; i < 3; ++i) going();
    for (int i = 0; i < 2; ++i) moved();
    EXPECT_EQ(random.RANDD(), going()) << "a kept stream goes on";
    random.reset();
    EXPECT_EQ(random.RANDD(), moved());
    random.N_START = 1, random.reset();
    EXPECT_EQ(random.RANDD(), first);
}

TEST(Random, GeneratorTestFindsEveryStreamUniform) {
    ScratchFolder scratch;
    Random random;
    Log log;
    log.open(scratch.path / "log.txt");
    RAND_TEST(1000000, random, log);
    log.close();
    RecordReader lines(scratch.path / "log.txt");
    int streams = 0;
    while (auto line = lines.line()) {
        if (line->starts_with(" Отн. погр. <ksi> =")) {
            EXPECT_LT(*readValue<double>(line->substr(line->find('=') + 1)), 0.002);
        }
        if (!line->starts_with(" Расчет:")) continue;
        EXPECT_NEAR(*readValue<double>(line->substr(line->rfind('=') + 1)), 1. / 12, 0.0003);
        ++streams;
    }
    EXPECT_EQ(streams, 5);
    EXPECT_NEAR(random.RANDD(), firstValue, 1e-9); // a run after it starts as if it had not been
}
