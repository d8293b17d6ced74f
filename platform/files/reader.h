// Text files read back: free-format records, fixed columns, whole lines; and single values that users type.
#pragma once
#include "platform/files/records.h"
#include <filesystem>
#include <optional>

/// Where a value that is read goes.
using Target = std::variant<std::int32_t *, std::int64_t *, float *, double *, std::string *>;

/// Variables one after another: numbers, texts, and arrays of them.
template <class... T> std::vector<Target> targetsOf(T &...given) {
    std::vector<Target> targets;
    auto add = [&](auto &self, auto &value) -> void {
        if constexpr (std::constructible_from<Target, decltype(&value)>)
            targets.emplace_back(&value);
        else
            for (auto &one : value) self(self, one);
    };
    (add(add, given), ...);
    return targets;
}

/// The first value of a text that a user has typed; none if there is none or it is not a number. It is read as in a
/// free-format record, but a comma is a decimal point.
template <class T> std::optional<T> readValue(std::string_view text);
/// What a user types into a field for one number; nothing if it is anything else, such as "1 000", "2*3", or "10,5"
/// where a whole number is asked for.
template <class T> std::optional<T> typedNumber(std::string_view text);

/// Reads a text file of code page 1251 or UTF-8 record by record. Whatever is wrong throws LabStop with the file, the
/// line and what was expected there; `expected` is that phrase for the user, such as "число зон".
class RecordReader {
public:
    explicit RecordReader(const std::filesystem::path &file);

    /// The next whole line as UTF-8 text; none at the end of the file.
    std::optional<std::string> line();
    std::string line(std::string_view expected);

    /// One free-format record, also into arrays: read("число зон и энергия", n, E). Values are parted by blanks or
    /// commas and may run over several lines; what follows the last one on its line is ignored. `/` ends the record,
    /// `,,` leaves out a value: what is not given stays unchanged. 3*0.5 stands for three values.
    template <class... T> void read(std::string_view expected, T &&...values) {
        readFree(expected, targetsOf(values...));
    }

    /// The next line in fixed columns: columns("(I3,1X,I3)", "Z и число точек", Z, n). Blanks inside numbers are
    /// ignored, an empty field is 0, a real without a point has the decimals of its item: 12345 in E10.5 is 0.12345.
    template <class... T> void columns(Format format, std::string_view expected, T &&...values) {
        readFixed(format, expected, targetsOf(values...));
    }

    /// Refuses the line read last: by what was expected there, or in words of its own.
    [[noreturn]] void refuse(std::string_view expected, std::string_view found = "") const;
    [[noreturn]] void fail(std::string_view trouble, const std::string &caption = "") const {
        failAt(number, trouble, caption);
    }
    /// Refuses an earlier line, whose fault has shown itself only now.
    [[noreturn]] void failAt(int line, std::string_view trouble, const std::string &caption = "") const;
    int lineRead() const { return number; } // the number of the line read last

    bool atEnd() const { return at >= text.size(); } // no line is left
    void rewind() { at = 0, number = 0; }

private:
    void readFree(std::string_view expected, const std::vector<Target> &targets);
    void readFixed(const Format &format, std::string_view expected, const std::vector<Target> &targets);
    bool next(std::string_view &line);
    std::string name, text;
    std::size_t at = 0; // where the next line begins
    int number = 0;     // of the line read last
};
