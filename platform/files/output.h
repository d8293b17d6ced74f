#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>

/// A file that is being written. What it gets waits until there is much of it, for flush() or for close(). Where there
/// is no room on the disk they throw LabStop with the file's name; nothing is lost then, and the next call tries again.
class OutputFile {
public:
    enum class Mode {
        over,   // from the first byte on, over an earlier file
        append, // after what the file holds
        beside  // as NAME.part: the earlier file stays until takeName() or close()
    };
    /// Folders are found in any case of letters; the file's name counts letter by letter.
    OutputFile(const std::filesystem::path &file, Mode mode);
    OutputFile(const OutputFile &) = delete;
    ~OutputFile(); // a file without its name is gone
    void write(std::string_view bytes);
    void write(std::span<const std::byte> bytes);
    void flush();
    void takeName(); // once all is written so far; the file grows there
    void close();
    std::string content() const; // what it has got so far
    std::size_t size() const { return got; }
    /// Leaves out the bytes between two such sizes. Whoever reads the file finds it whole, before or after. Where
    /// somebody else has changed it all that it holds stays. Returns where the next call may begin.
    std::size_t leaveOut(std::size_t from, std::size_t to);

    /// Bytes that all files have got so far: while it grows, somebody is at work.
    static inline std::atomic<std::uint64_t> allBytes = 0;

private:
    [[noreturn]] void fail() const;
    std::filesystem::path name, written;
    std::string waiting;
    std::size_t got = 0; // bytes, also those of before that append goes on after
    int file = -1;
};
