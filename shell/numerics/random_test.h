#pragma once
#include <cstdint>

class Log;
class Random;

/// Draws `count` numbers from each of five streams and writes their first values, mean, variance and time to the log.
void RAND_TEST(std::int64_t count, Random &random, Log &log);
