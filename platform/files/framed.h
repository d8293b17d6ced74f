#pragma once
#include <cstddef>
#include <filesystem>
#include <fstream>
#include <span>
#include <string>

/// A binary file of records that stand between two 4-byte lengths, as phase-space files do. It can be read, and grows
/// by stepping back over its last record. Whatever is wrong throws LabStop with the file and the record.
class FramedFile {
public:
    enum class Mode { read, create }; // a file that exists is not created again
    FramedFile(const std::filesystem::path &file, Mode mode);

    /// The next record, which must have exactly this size.
    void read(std::span<std::byte> record, std::string_view expected);
    std::string text(std::size_t size, std::string_view expected); // of code page 1251, with its blanks
    bool atEnd();

    void write(std::span<const std::byte> record);
    void write(std::string_view text, std::size_t size); // padded with blanks
    void stepBack();                                     // before the last record; the next one replaces it
    void flush();

private:
    [[noreturn]] void fail(std::string_view trouble);
    std::filesystem::path name;
    std::fstream file;
    int record = 0; // number of the last one
};
