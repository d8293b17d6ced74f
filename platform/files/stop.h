#pragma once
#include <stdexcept>

/// Ends a lab's run: a bad task file, a missing table, an impossible value. what() is the message for the user (UTF-8).
/// Any room throws it; the run frame shows it, logs it and ends that run, not the program.
struct LabStop : std::runtime_error {
    using std::runtime_error::runtime_error;
};
