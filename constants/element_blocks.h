// The tables of the CONST folder that hold a block of energies and coefficients for each element: coherent scattering,
// pair and triplet production, L-shell ionisation.
#pragma once
#include <filesystem>
#include <map>
#include <vector>

class Log;

struct ElementBlock {
    std::vector<double> energy; // MeV, ascending
    std::vector<double> value;  // cm2/g
};

/// A table, and the two lines with which the log tells a missing element and one with other energies.
struct BlockTable {
    const char *file;
    double lowest, highest; // MeV, the same for all elements
    const char *missing[2], *wrongEnergies[2];
};

class ElementBlocks {
public:
    /// Throws LabStop when the file cannot be read.
    ElementBlocks(const std::filesystem::path &folder, const BlockTable &, Log &);
    /// Throws LabStop when the table lacks the element.
    const ElementBlock &block(int Z) const;

private:
    const BlockTable &table;
    Log &log;
    std::map<int, ElementBlock> blocks;
};
