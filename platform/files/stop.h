#pragma once
#include <stdexcept>
#include <string>
#include <utility>

/// Ends a lab's run: a bad task file, a missing table, an impossible value. what() is the message for the user (UTF-8).
/// Any room throws it; the run frame shows it, logs it and ends that run, not the program.
struct LabStop : std::runtime_error {
    explicit LabStop(const std::string &text, std::string caption = "")
        : std::runtime_error(text)
        , caption(std::move(caption)) {}
    std::string caption; // of its box; empty: the lab's name
};
