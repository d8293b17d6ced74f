#include "platform/files/reader.h"
#include "platform/files/codepage.h"
#include "platform/files/formatwalk.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include <algorithm>
#include <charconv>
#include <fstream>
#include <functional>
#include <sstream>
#include <utility>

namespace {

/// A value as files write it: 1.5, .5E-3, 1D5, 1.5+101; a text as it stands. False if it is not of the target's kind.
bool assign(std::string text, const Target &target) {
    if (auto *words = std::get_if<std::string *>(&target)) return **words = text, true;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (std::string_view("dDeE").find(text[i]) != std::string_view::npos)
            text[i] = 'e';
        else if ((text[i] == '+' || text[i] == '-') && i > 0 && text[i - 1] != 'e')
            text.insert(i++, 1, 'e');
        else if (std::string_view("0123456789.+-").find(text[i]) == std::string_view::npos)
            return false;
    }
    std::erase(text, '+');
    return std::visit(
        [&](auto *value) {
            if constexpr (!std::same_as<decltype(value), std::string *>) {
                auto read = *value;
                auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
                if (error != std::errc() || end != text.data() + text.size()) return false;
                *value = read;
            }
            return true;
        },
        target);
}

/// A number in fixed columns: blanks are ignored, and without a point it has implied decimals.
std::string withDecimals(std::string field, int digits) {
    std::erase(field, ' ');
    if (field.empty()) return "0";
    if (digits == 0 || field.find('.') != field.npos) return field;
    std::size_t end = std::min(field.find_first_of("dDeE+-", 1), field.size());
    int exponent = std::atoi(field.c_str() + std::min(field.find_first_of("+-0123456789", end), field.size()));
    return field.substr(0, end) + 'e' + std::to_string(exponent - digits);
}

/// The values of one free-format record, taken line by line from `more`, which returns false when there are none left.
class FreeRecord {
public:
    explicit FreeRecord(std::function<bool(std::string_view &)> more)
        : more(std::move(more)) {}

    enum Result { given, omitted, wrong, missing };
    Result read(const Target &target) {
        if (ended) return omitted;
        if (again == 0) {
            if (!skipBlanks()) return missing;
            if (afterValue && line[at] == ',' && (++at, !skipBlanks())) return missing;
            afterValue = false;
            if (line[at] == ',') return ++at, omitted;
            if (line[at] == '/') return ended = true, omitted;
            takeValue();
            afterValue = true;
        }
        --again;
        if (nothing) return omitted;
        return assign(value, target) ? given : wrong;
    }
    std::string value; // the last one, as it stands in the record

private:
    bool skipBlanks() {
        while ((at = std::min(line.find_first_not_of(" \t\r", at), line.size())) == line.size()) {
            if (!more(line)) return false;
            at = 0;
        }
        return true;
    }
    void takeValue() {
        again = 1;
        std::size_t star = line.find_first_not_of("0123456789", at);
        if (star != line.npos && star > at && line[star] == '*') {
            std::from_chars(line.data() + at, line.data() + star, again);
            again = std::max(again, 1);
            at = star + 1;
        }
        if (at < line.size() && (line[at] == '\'' || line[at] == '"')) {
            std::size_t end = std::min(line.find(line[at], at + 1), line.size());
            value = line.substr(at + 1, end - at - 1);
            at = std::min(end + 1, line.size());
            nothing = false;
            return;
        }
        std::size_t end = std::min(line.find_first_of(" \t\r,/", at), line.size());
        value = line.substr(at, end - at);
        at = end;
        nothing = value.empty(); // 3* leaves three values out
    }

    std::function<bool(std::string_view &)> more;
    std::string_view line;
    std::size_t at = 0;
    int again = 0; // times that the value still stands for
    bool afterValue = false, nothing = false, ended = false;
};

/// The first number written with a decimal comma, where a comma parts two values: "5,5". It is one if the blanks alone
/// part as many numbers as are asked for; none in "1,2,3" or "0, 5".
std::string decimalComma(std::string_view line, const std::vector<Target> &targets) {
    std::string found;
    if (line.find(',') == line.npos) return found;
    std::istringstream words{std::string(line)};
    std::string word;
    for (const Target &target : targets) {
        if (!(words >> word) || word.find_first_not_of("0123456789.,+-eEdD") != word.npos) return "";
        std::size_t comma = word.find(',');
        if (comma == word.npos) continue;
        auto digit = [&](std::size_t i) { return i < word.size() && word[i] >= '0' && word[i] <= '9'; };
        bool real = std::holds_alternative<double *>(target) || std::holds_alternative<float *>(target);
        if (!real || comma == 0 || !digit(comma - 1) || !digit(comma + 1) ||
            word.find_first_of(".,", comma + 1) != word.npos || word.find('.') != word.npos)
            return "";
        if (found.empty()) found = word;
    }
    return found;
}

} // namespace

template <class T> std::optional<T> readValue(std::string_view text) {
    std::string typed(text);
    std::replace(typed.begin(), typed.end(), ',', '.');
    bool given = false;
    FreeRecord record([&](std::string_view &line) { return line = typed, !std::exchange(given, true); });
    T value{};
    if (record.read(&value) != FreeRecord::given) return {};
    return value;
}
template std::optional<int> readValue(std::string_view);
template std::optional<std::int64_t> readValue(std::string_view);
template std::optional<float> readValue(std::string_view);
template std::optional<double> readValue(std::string_view);

template <class T> std::optional<T> typedNumber(std::string_view text) {
    constexpr std::string_view blanks = " \t";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    std::string typed(text.substr(0, text.find_last_not_of(blanks) + 1));
    const std::string_view allowed = std::is_integral_v<T> ? "0123456789+-" : "0123456789+-.,eE";
    if (typed.find_first_not_of(allowed) != typed.npos) return {};
    std::replace(typed.begin(), typed.end(), ',', '.');
    if (typed.starts_with('+')) typed.erase(0, 1);
    T value{};
    auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), value);
    if (error != std::errc() || end != typed.data() + typed.size()) return {};
    return value;
}
template std::optional<int> typedNumber(std::string_view);
template std::optional<std::int64_t> typedNumber(std::string_view);
template std::optional<double> typedNumber(std::string_view);

RecordReader::RecordReader(const std::filesystem::path &given) {
    std::filesystem::path file = onDisk(given);
    name = file.filename().string();
    std::ifstream in(file, std::ios::binary);
    std::ostringstream bytes;
    if (!in || !(bytes << in.rdbuf())) throw LabStop("Файл не найден или пуст: " + file.string());
    text = fromFile(std::move(bytes).str());
}

bool RecordReader::next(std::string_view &line) {
    if (at >= text.size()) return false;
    std::size_t end = std::min(text.find('\n', at), text.size());
    line = std::string_view(text).substr(at, end - at);
    if (line.ends_with('\r')) line.remove_suffix(1);
    at = end + 1;
    ++number;
    return true;
}

std::optional<std::string> RecordReader::line() {
    std::string_view line;
    if (!next(line)) return {};
    std::string text;
    for (char c : line) c == '\t' ? text.append(8 - characters(text) % 8, ' ') : text.append(1, c);
    return text;
}

std::string RecordReader::line(std::string_view expected) {
    std::optional<std::string> found = line();
    if (!found) refuse(expected, "конец файла");
    return *found;
}

void RecordReader::refuse(std::string_view expected, std::string_view found) const {
    // Labels of the log serve as phrases, too: their rules and signs do not belong here.
    constexpr std::string_view signs = " -*=:";
    expected.remove_prefix(std::min(expected.find_first_not_of(signs), expected.size()));
    expected = expected.substr(0, expected.find_last_not_of(signs) + 1);
    fail("ожидается: " + std::string(expected) + (found.empty() ? "" : ", а стоит " + std::string(found)));
}

void RecordReader::failAt(int line, std::string_view trouble, const std::string &caption) const {
    throw LabStop(name + ", строка " + std::to_string(line) + ": " + std::string(trouble), caption);
}

void RecordReader::readFree(std::string_view expected, const std::vector<Target> &targets) {
    std::string_view last;
    FreeRecord record([&](std::string_view &line) {
        bool found = next(line);
        return last = line, found;
    });
    for (const Target &target : targets) {
        FreeRecord::Result result = record.read(target);
        if (result == FreeRecord::wrong) refuse(expected, "\"" + record.value + "\"");
        if (result == FreeRecord::missing) refuse(expected, "конец файла");
    }
    if (std::string word = decimalComma(last, targets); !word.empty())
        fail("в файлах дробную часть отделяет точка, а стоит \"" + word + "\"");
    if (targets.empty()) line(expected); // an empty record still takes its line
}

void RecordReader::readFixed(const Format &format, std::string_view expected, const std::vector<Target> &targets) {
    FormatWalk walk(format);
    for (std::size_t done = 0, before = 0;; before = done) {
        std::string record = line(expected);
        std::size_t column = 0;
        while (auto item = walk.next([&](const FormatItem &other) {
            if (other.kind == 'X')
                column += std::size_t(other.repeat);
            else if (other.kind == '/')
                record = line(expected), column = 0;
        })) {
            if (done == targets.size()) return;
            std::size_t width = item->width ? std::size_t(item->width) : characters(record);
            std::string field = part(record, column, width);
            column += width;
            if (item->kind != 'A' && !assign(withDecimals(field, item->digits), targets[done]))
                refuse(expected, '"' + field + '"');
            if (item->kind == 'A') assign(field, targets[done]);
            ++done;
        }
        if (done == targets.size() || done == before) return;
        walk.revert();
    }
}
