// Exponential and logarithm in single precision, a few units of the last digit wrong at most. Unlike those of the
// standard library, loops over arrays work them out several at a time.
#pragma once
#include <algorithm>
#include <bit>
#include <cstdint>

/// For x up to 88. Below -69 it stays at 1e-30: smaller numbers would soon be too small for the fast units.
inline float fastExp(float x) {
    x = std::max(x, -69.F) * 1.44269504F; // e^x = 2^n 2^f
    float n = float(std::int32_t(x + 128.5F) - 128), f = (x - n) * 0.693147181F;
    float p =
        1 + f * (1 + f * (0.5F + f * (0.166666667F + f * (0.0416666667F + f * (0.00833333333F + f * 0.00138888889F)))));
    return p * std::bit_cast<float>((std::int32_t(n) + 127) << 23);
}

/// For positive normal numbers.
inline float fastLog(float x) {
    std::int32_t bits = std::bit_cast<std::int32_t>(x), n = (bits - 0x3f3504f3) >> 23; // x = 2^n m, m from 0.7 to 1.4
    float m = std::bit_cast<float>(bits - (n << 23)), s = (m - 1) / (m + 1), s2 = s * s;
    return float(n) * 0.693147181F +
           s * (2 + s2 * (0.666666667F + s2 * (0.4F + s2 * (0.285714286F + s2 * 0.222222222F))));
}
