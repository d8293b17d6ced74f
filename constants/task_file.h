// The task data file (.fdc) of the CONST lab: a task as text, to be calculated again or changed.
#pragma once
#include "constants/task.h"
#include <filesystem>

/// Throws LabStop with the line that cannot be read, or that holds more substances or elements than there is room for.
Task readTask(const std::filesystem::path &);

/// Throws LabStop when the file cannot be written; an earlier file of that name then stays as it was.
void writeTask(const Task &, const std::filesystem::path &);
