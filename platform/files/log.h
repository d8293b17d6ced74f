#pragma once
#include "platform/files/output.h"
#include "platform/files/records.h"
#include <atomic>
#include <mutex>
#include <optional>

/// A text file of records in code page 1251: the run log, a lab's log, a results file. Its file can be switched.
/// Any thread may write; records are never mixed. Without an open file nothing is written, and that costs nothing.
/// A file that cannot be opened, or an earlier one that was not written whole, throws LabStop.
class Log {
public:
    void open(const std::filesystem::path &file);    // from its first line on, over an earlier file
    void append(const std::filesystem::path &file);  // after what it holds
    void replace(const std::filesystem::path &file); // beside its name, which it takes when it is closed
    void close();
    std::filesystem::path path() const; // of the open file, or empty
    bool sound() const;                 // all records could be written so far
    bool written() const;               // all records are in the file

    /// A free line: line("NP,E,Q:", p.NP, p.E, p.Q).
    template <class... T> void line(const T &...values) {
        if (writing.load(std::memory_order_relaxed)) put(freeLine(values...));
    }
    /// Records in a fixed layout: write("(1P,E11.4,3X,I5)", x, n).
    template <class... T> void write(Format format, const T &...values) {
        if (writing.load(std::memory_order_relaxed)) put(formatted(format, values...));
    }

    void write(Format format, const std::vector<Value> &values) {
        if (writing.load(std::memory_order_relaxed)) put(writeRecord(format, values));
    }

private:
    void put(const std::string &record);
    void switchTo(const std::filesystem::path &file, OutputFile::Mode mode);
    void end();
    mutable std::mutex mutex;
    std::atomic<bool> writing = false;
    std::filesystem::path name;
    std::optional<OutputFile> file;
    std::string trouble; // of the first record that could not be written
};
