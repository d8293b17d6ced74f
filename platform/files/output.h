#pragma once
#include <filesystem>
#include <fstream>
#include <span>
#include <string_view>

/// A file that is being written. A write or close that fails (a full disk) throws LabStop with the file's name.
class OutputFile {
public:
    enum class Mode {
        over,   // from the first byte on, over an earlier file
        append, // after what the file holds
        whole   // beside its name, which the file takes at close(); without close() the earlier file stays
    };
    OutputFile(const std::filesystem::path &file, Mode mode);
    ~OutputFile();
    void write(std::string_view bytes);
    void write(std::span<const std::byte> bytes);
    void flush();
    void close();

private:
    [[noreturn]] void fail();
    std::filesystem::path name, written;
    std::ofstream out;
};
