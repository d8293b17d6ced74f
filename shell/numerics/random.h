// The two random-number streams that every Monte Carlo lab draws from: single values and pairs.
#pragma once
#include <array>
#include <cstdint>
#include <random>

/// Multiplicative congruential generator with multiplier 13^13 and modulus 2^59.
class Mcg59 {
public:
    explicit Mcg59(std::uint32_t seed = 1) : state(seed ? seed : 1) {}
    double operator()() {
        double value = double(state) * 0x1p-59;
        state = state * 302875106592253u & ((std::uint64_t(1) << 59) - 1);
        return value;
    }

private:
    std::uint64_t state;
};

/// All random numbers of a run, uniform in [0, 1). A value can be 0 or very near to it: logarithms take 1 - RANDD().
class Random {
public:
    /// The point from which the streams of the next run start, 1 at program start; the start-point dialog adds to it.
    explicit Random(int startPoint = 1) : single(std::uint32_t(startPoint + 7777776)), pair(std::uint32_t(startPoint + 7777776)) {}

    /// The next single value.
    double RANDD() {
        if (singleAt == singles.size()) fillSingles();
        return singles[singleAt++];
    }

    /// The next two values of the pair stream.
    void RAND2(double &first, double &second) {
        if (pairAt == pairs.size()) fillPairs();
        first = pairs[pairAt], second = pairs[pairAt + 1];
        pairAt += 2;
    }

private:
    void fillSingles() {
        for (double &value : singles) value = single();
        singleAt = 0;
    }
    void fillPairs() {
        for (double &value : pairs) value = double(pair()) * 0x1p-32;
        pairAt = 0;
    }

    Mcg59 single;
    std::mt19937 pair;
    std::array<double, 5000> singles;
    std::array<double, 10000> pairs;
    std::size_t singleAt = singles.size(), pairAt = pairs.size();
};
