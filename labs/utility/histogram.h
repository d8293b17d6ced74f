// Histograms as points of step curves, for programs that draw graphs.
#pragma once
#include <filesystem>
#include <vector>

class Log;
class RecordReader;

/// One row a point: x and the functions.
using HistogramPoints = std::vector<std::vector<double>>;

/// The table of a user's file, in the order of its bins: both ends of each.
HistogramPoints readHistogramPoints(RecordReader &file, Log &log);
void writeHistogramPoints(const HistogramPoints &points, const std::filesystem::path &file);
