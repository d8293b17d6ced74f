// Runs the task file of a lab without its window, with the same report.
#pragma once
#include <cstdint>
#include <filesystem>

struct TaskRunOptions {
    std::filesystem::path file, install; // the task; the install folder, which holds the base of radionuclides
    std::int64_t histories = 0;          // in place of those of the task
    int seed = 1;
    std::filesystem::path report; // none without a name
};

/// Whether a file is one that a lab runs.
bool isTaskFile(const std::filesystem::path &file);
int benchTask(const TaskRunOptions &options);
