// Two files about the particles that fell on one layer of the main detector: where, and the same for a surface plot.
#pragma once
#include "labs/phantom/results/scoring.h"

/// Their names follow from that of the results.
struct LayerFiles {
    explicit LayerFiles(const std::filesystem::path &results);
    std::filesystem::path table, surface; // .rxy, .dat
};

/// Writes them beside the results file, over earlier ones (PHAN_NDPXY1OD). Returns what could not be written.
std::string PHAN_NDPXY1OD(const PhantomTask &task, const PhantomScores &scores, const std::filesystem::path &results,
                          std::int64_t NIST);
