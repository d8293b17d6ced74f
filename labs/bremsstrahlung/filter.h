// The filter that a task puts behind the target: the report shows the spectra also as it lets them through.
#pragma once
#include "scoring/task_file.h"

/// Reads its layers. Returns what it lets through of each energy interval; nothing without a filter.
std::vector<double> readFilter(CheckedRecords &in, const Bins &ES, const Matter &matter);
