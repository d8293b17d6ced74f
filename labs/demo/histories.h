// The histories of a run as the user sees them.
#pragma once
#include "shell/counter.h"

struct Demo;

/// How often counter and results are shown: one by one up to 100, then ever more rarely.
inline constexpr DisplaySchedule::Pace demoPaces[] = {{100, 5},      {200, 10},     {500, 20},    {1000, 50},
                                                      {2000, 100},   {5000, 200},   {10000, 500}, {20000, 1000},
                                                      {50000, 2000}, {100000, 5000}};

/// Runs histories until the planned number is done or the user wants something else, and writes the results.
void DEMO_ORV(Demo &lab);
