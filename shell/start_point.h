// Start point of the random streams, and a test of the generators.
#pragma once
#include <cstdint>

class Log;
class Random;

/// The user may move the start point by 1 to 1000. It counts from the next creation of the streams on: at the first
/// draw of the program, or after a run whose window was cleared.
void DLGRANDSEEDRUN(Random &random, Log &log);

/// Number of calls for the test below: 10^8, or what the user chooses up to 10^10.
std::int64_t DLGRANDRUN(Log &log);
/// Times five generators and compares the mean and variance of their numbers with those of the uniform distribution.
void RAND_TEST(Random &random, Log &log);
