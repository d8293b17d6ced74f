#pragma once
#include "platform/files/output.h"
#include "platform/files/records.h"
#include <atomic>
#include <functional>
#include <mutex>
#include <optional>

/// A text file of records in code page 1251: the run log, a lab's log, a results file. Its file can be switched.
/// Any thread may write; records are never mixed. Without an open file nothing is written, and that costs nothing.
/// A file that cannot be opened, or an earlier one that was not written whole, throws LabStop. Records that find no
/// room on the disk wait, and go into the file as soon as there is some.
class Log {
public:
    void open(const std::filesystem::path &file);    // from its first line on, over an earlier file
    void append(const std::filesystem::path &file);  // after what it holds
    void replace(const std::filesystem::path &file); // beside its name, which it takes when it is closed
    void close();

    /// For the results of a run: beside its name, which it takes at keep(), with the first history. Of a run that ends
    /// before, the earlier results stay, and what it had to say goes into the file that follows.
    void prepare(const std::filesystem::path &file);
    void keep() {
        if (prepared.load(std::memory_order_relaxed)) takeName();
    }

    /// Where its next record begins, and the records between two such places left out, since later ones stand for them:
    /// at any moment the file holds these or those. Returns the place from which the next ones can be left out: once
    /// an editor has changed the file, another one.
    std::size_t size() const;
    std::size_t leaveOut(std::size_t from, std::size_t to);

    std::filesystem::path path() const;   // of the open file, or empty
    bool written() const;                 // all records are in the file of that name
    bool sound() const { return !waits; } // none waits for room on the disk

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

    /// Many records in one go, such as a report: they reach the disk together. Else each one is there at once.
    class Together {
    public:
        explicit Together(Log &log)
            : log(log) {
            ++log.together;
        }
        Together(const Together &) = delete;
        ~Together() {
            --log.together;
            log.send();
        }

    private:
        Log &log;
    };

private:
    enum class Mode { over, append, whole, run };
    void put(const std::string &record);
    void send(const std::string &more = "");
    void switchTo(const std::filesystem::path &file, Mode mode);
    void takeName();
    std::string end();
    void tell();
    void attempt(const std::function<void()> &work);
    mutable std::mutex mutex;
    std::atomic<bool> writing = false, prepared = false, waits = false;
    std::atomic<int> together = 0;
    Mode mode = Mode::over;
    std::filesystem::path name;
    std::optional<OutputFile> file;
    std::string fault; // why records wait, or are lost
};
