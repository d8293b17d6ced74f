#include "platform/files/log.h"
#include "platform/program.h"
#include "shell/numerics/random.h"
#include "shell/start_point.h"
#include <chrono>
#include <random>

/// Combined multiple recursive generator of L'Ecuyer.
class Mrg32k3a {
public:
    explicit Mrg32k3a(std::int64_t seed)
        : x{seed, 1, 1}
        , y{1, 1, 1} {}
    double operator()() {
        constexpr std::int64_t m1 = 4294967087, m2 = 4294944443;
        const std::int64_t p = ((1403580 * x[1] - 810728 * x[0]) % m1 + m1) % m1;
        const std::int64_t q = ((527612 * y[2] - 1370589 * y[0]) % m2 + m2) % m2;
        x[0] = x[1], x[1] = x[2], x[2] = p;
        y[0] = y[1], y[1] = y[2], y[2] = q;
        return double((p - q + m1) % m1) / double(m1);
    }

private:
    std::int64_t x[3], y[3];
};

template <class Draw> static void testGenerator(const char *name, std::int64_t count, Log &log, Draw draw) {
    log.line(std::string(64, '='));
    log.line(name);
    log.line(std::string(64, '-'));
    auto start = std::chrono::steady_clock::now();
    double sum = 0, squares = 0;
    for (std::int64_t i = 1; i <= count; ++i) {
        double value = draw();
        if (i <= 10) log.write("(2X,I3,')',2X,F19.17)", i, value);
        if (i % 1000000 == 0) ui::checkpoint();
        sum += value, squares += value * value;
    }
    double mean = sum / double(count);
    log.line("Число случайных чисел =", count);
    log.line("Теория:  ср. зн. =", 0.5, " дисп.=", 1. / 12);
    log.line("Расчет:  ср. зн. =", mean, " дисп.=", squares / double(count) - mean * mean);
    log.line("Отн. погр. <ksi> =", 2 * std::abs(0.5 - mean));
    auto elapsed = std::chrono::steady_clock::now() - start;
    log.line("Время расчета:", std::chrono::duration<float>(elapsed).count(), " s");
}

void RAND_TEST(Random &random, Log &log) {
    log.line("*************** START TESTS Random Number Generators ***************");
    DLGRANDSEEDRUN(random, log);
    const std::int64_t count = DLGRANDRUN(log);
    const std::uint32_t seed = std::uint32_t(random.N_START) + 7777776;
    random.reset();
    testGenerator("MRG32k3a", count, log, Mrg32k3a(seed));
    testGenerator("MCG59", count, log, Mcg59(seed));
    testGenerator("RANDD", count, log, [&] { return random.RANDD(); });
    testGenerator("MT19937", count, log, [twister = std::mt19937(seed)]() mutable { return twister() * 0x1p-32; });
    testGenerator("RAND2", count, log, [&, second = 0.0, half = false]() mutable {
        if ((half = !half)) {
            double first;
            random.RAND2(first, second);
            return first;
        }
        return second;
    });
    random.reset();
    log.line("*************** STOP TESTS Random Namber Generators ***************");
}
