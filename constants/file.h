// The binary constants file (.fce): an image of the tables, without head or marks. Monte Carlo labs read it at every
// start of a run.
#pragma once
#include "constants/tables.h"
#include <filesystem>

/// Written beside its name, which the file takes when it is whole. Throws LabStop when that fails.
void writeConstants(const Constants &, const std::filesystem::path &);

/// Reads what the transport needs (all but the muon tables). Throws LabStop when the file is not a whole constants
/// file.
void readConstants(const std::filesystem::path &, Constants &);
