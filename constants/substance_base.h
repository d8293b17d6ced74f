// The substance base of the CONST folder: compounds and mixtures by name.
#pragma once
#include "constants/task.h"
#include <filesystem>
#include <optional>

/// The first substance whose name begins with the given one (letters exactly as written); it gets the given name.
/// Throws LabStop when the base cannot be read.
std::optional<Substance> REOLS(const std::filesystem::path &base, const std::string &name);
