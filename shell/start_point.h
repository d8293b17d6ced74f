// What the user sets of the random streams.
#pragma once
#include "platform/template.h"
#include <cstdint>

class Log;
class Random;

/// The user may move the start point by 1 to 1000. It counts from the next creation of the streams on: at the first
/// draw of the program, or after a run whose window was cleared.
void DLGRANDSEEDRUN(Random &random, Log &log);

/// Number of calls for RAND_TEST: 10^8, or what the user chooses up to 10^10.
std::int64_t DLGRANDRUN(Log &log);

extern const std::vector<ui::Template> startPointDialogs;
