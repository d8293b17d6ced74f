#pragma once
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include <algorithm>
#include <sstream>

/// A number in a message.
inline std::string shortNumber(double value) {
    std::ostringstream text;
    text << value;
    return text.str();
}

/// Records of a task file as they are read and checked. What is wrong stands in the log and reaches the user with file
/// and line.
struct CheckedRecords {
    RecordReader &in;
    Log &log;
    std::string routine{}; // who reads, as its messages name it

    void require(bool sound, const std::string &trouble) {
        if (sound) return;
        log.line(trouble);
        in.fail(trouble);
    }

    /// The log names the routine, too; the user needs only the fault.
    void check(bool sound, const std::string &fault) { checkAt(in.lineRead(), sound, fault); }
    void checkAt(int line, bool sound, const std::string &fault) {
        if (sound) return;
        logFault(fault);
        in.failAt(line, fault);
    }

    /// What these values have to be. The log has the short fault, the user reads the rule and what stands there.
    template <class... T> void must(bool sound, const std::string &fault, const std::string &rule, const T &...values) {
        if (sound) return;
        logFault(fault);
        std::ostringstream message;
        message << rule << (sizeof...(values) > 1 ? ", а стоят" : ", а стоит");
        ((message << ' ' << values), ...);
        in.fail(message.str());
    }

    /// One record into these variables. What it does not give is 0, whatever they held.
    template <class... T> void read(std::string_view expected, T &...values) {
        (clear(values), ...);
        in.read(expected, values...);
    }

    template <class T = double> T value(std::string_view expected) {
        T read{};
        in.read(expected, read);
        return read;
    }

    /// A whole number between these; its name ends with its word.
    int whole(const std::string &name, int least, int most) {
        const int read = value<int>(name);
        must(read >= least && read <= most, "Неверно " + name.substr(name.rfind(' ') + 1),
             name + " должен быть от " + std::to_string(least) + " до " + std::to_string(most), read);
        return read;
    }

    template <class T = double> std::vector<T> values(std::string_view expected, int count) {
        std::vector<T> read(static_cast<std::size_t>(count));
        in.read(expected, read);
        return read;
    }

    /// A list of at most `room` ascending positive values, of which the first may be 0; "/" ends a shorter one. As many
    /// count as stand up to the first largest.
    std::vector<double> list(std::string_view expected, int room) {
        std::vector<double> read = values(std::string(expected) + " и знак / в конце списка", room);
        auto largest = std::max_element(read.begin(), read.end());
        read.erase(largest == read.end() || *largest <= 0 ? read.begin() : largest + 1, read.end());
        return read;
    }

    /// Neighbours may be equal: a tabulated function jumps there.
    std::vector<double> ascending(std::string_view expected, int count) {
        std::vector<double> read = values(expected, count);
        require(std::is_sorted(read.begin(), read.end()), "значения не возрастают: " + std::string(expected));
        return read;
    }

    /// The start weight of a source's particles.
    void mustWeigh(double Q0, const std::string &mark = "") {
        must(Q0 > 0, "Начальный вес Q0" + mark + " не больше 0", "начальный вес Q0" + mark + " должен быть больше 0",
             Q0);
    }

private:
    void logFault(const std::string &fault) {
        log.line((routine.empty() ? "" : "*" + routine + ") ") + "ОШИБКА! " + fault);
    }
    template <class T> static void clear(T &value) {
        if constexpr (std::is_arithmetic_v<T>)
            value = 0;
        else
            for (auto &one : value) clear(one);
    }
};
