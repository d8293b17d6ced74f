// uses: numerics files
#include "platform/files/reader.h"
#include "shell/numerics/fast_math.h"
#include "shell/numerics/interpolation.h"
#include "shell/numerics/quadrature.h"
#include "tests/scratch.h"
#include <gtest/gtest.h>
#include <numbers>

TEST(Interpolation, TablesAreMetAtTheirNodesAndBetween) {
    const double x[] = {1, 2, 4, 8, 16}, v[] = {10, 20, 0, 40, 80};
    const double square[] = {1, 4, 16, 64, 256}, cube[] = {1, 8, 64, 512, 4096};
    for (int i = 0; i < 5; ++i) EXPECT_EQ(LINTX(x[i], x, v), v[i]);
    EXPECT_EQ(LINTX(3, x, v), 10);
    EXPECT_EQ(INDECS(4, x), 1u); // a node belongs to the interval that it ends
    EXPECT_EQ(INDECS(1, x), 0u);

    for (double at : {1., 3., 5., 10., 16.}) EXPECT_NEAR(*NKINT(at, x, square), at * at, 1e-12);
    auto onPoints = [&](double a, double b, double c, double at) {
        return at * at * at - (at - a) * (at - b) * (at - c);
    };
    EXPECT_NEAR(*NKINT(2, x, cube), 8, 1e-12);
    EXPECT_NEAR(*NKINT(2.5, x, cube), onPoints(2, 4, 8, 2.5), 1e-10);
    EXPECT_NEAR(*NKINT(15, x, cube), onPoints(4, 8, 16, 15), 1e-10);

    const float y[] = {0, 1, 3}, f[2][3] = {{1, 10, 30}, {2, 20, 60}};
    EXPECT_EQ(LINTXY(1.5, 2, std::span(x, 2), y, f), 30);
}

TEST(Interpolation, OutsideTheTableNothingIsGuessedAndTheLogSaysSo) {
    const double x[] = {1, 2, 4};
    const float y[] = {1, 2, 4}, f[3][3] = {};
    ScratchFolder scratch;
    auto file = scratch.path / "log.txt";
    Log log;
    log.open(file);
    EXPECT_FALSE(LINTX(4.5, x, x, &log));
    EXPECT_FALSE(NKINT(std::nan(""), x, x));
    EXPECT_FALSE(LINTXY(2, 9, x, y, f, &log)); // only y is outside
    log.close();
    RecordReader lines(file);
    for (const char *expected : {" DLINTX) ОШИБКА! X.LT.AX(1).OR.X.GT.AX(N)===", " X,AX(1),N,AX(N): 4.5 1.0 3 4.0",
                                 " DLINTX) ===================================",
                                 " INDECS) ОШИБКА! X.LT.AX(1).OR.X.GT.AX(N)===", " X,AX(1),N,AX(N): 9.0 1.0 3 4.0"})
        EXPECT_EQ(lines.line(), expected);
}

TEST(Quadrature, ConvergesOrSaysThatItDoesNot) {
    int calls = 0;
    auto one = [&](double) { return ++calls, 1.; };
    EXPECT_NEAR(DGAUSS(0, 2, one, 0.01), 2, 1e-9);
    EXPECT_EQ(calls, 15);
    auto inverse = [](double x) { return 1 / x; };
    EXPECT_NEAR(DGAUSS(1e-3, 1e3, inverse, 1e-6, Subdivision::geometric), 6 * std::numbers::ln10, 1e-6);
    EXPECT_THROW(DGAUSS(
                     0, 1, [](double) { return std::nan(""); }, 0.01),
                 LabStop);
    EXPECT_THROW(DGAUSS(
                     0, 1, [](double x) { return 1 / (x * x); }, 0.01),
                 LabStop);
}

TEST(FastMath, AgreesWithTheStandardLibrary) {
    for (float x = -69; x < 88; x += 0.137F) EXPECT_NEAR(fastExp(x) / std::exp(x), 1, 1e-5) << x;
    for (float x = 1e-30F; x < 1e30F; x *= 1.37F) EXPECT_NEAR(fastLog(x), std::log(x), 1e-5) << x;
    EXPECT_LT(fastExp(-1e30F), 1e-29F);
}
