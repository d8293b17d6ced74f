#include "platform/files/records.h"
#include "platform/files/codepage.h"
#include "platform/files/formatwalk.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

namespace {

std::string toText(const char *layout, int digits, double value) {
    char text[400];
    return {text, std::size_t(std::snprintf(text, sizeof text, layout, digits, value))};
}

/// A number's digits without width: E and D with `scale` digits before the point, F times 10^scale.
std::string realText(const FormatItem &item, int scale, double value) {
    if (std::isnan(value)) return "NaN";
    std::string sign = std::signbit(value) ? "-" : "";
    if (std::isinf(value)) return sign + (item.width >= 8 + int(sign.size()) ? "Infinity" : "Inf");
    if (item.kind == 'F') return toText("%#.*f", item.digits, scale ? value * std::pow(10., scale) : value);

    int significant = item.digits + (scale > 0);
    std::string plain = toText("%.*e", std::max(significant, 1) - 1, std::fabs(value)); // d.ddde+dd
    std::size_t e = plain.find('e');
    int exponent = value == 0 ? 0 : std::atoi(plain.c_str() + e + 1) + 1 - scale;
    std::string digits = plain.substr(0, e);
    std::erase(digits, '.');
    if (scale > 0)
        digits.insert(std::size_t(std::min(scale, significant)), ".");
    else
        digits = "0." + digits;
    char tail[8];
    if (std::abs(exponent) < 100)
        std::snprintf(tail, sizeof tail, "%c%+03d", item.kind, exponent);
    else
        std::snprintf(tail, sizeof tail, "%+04d", exponent);
    return sign + digits + tail;
}

/// A value in its field. Without room even after its leading zero is dropped, or of the wrong kind, it shows asterisks.
std::string field(const FormatItem &item, int scale, const Value &value) {
    auto width = std::size_t(item.width);
    std::string text(width + 1, '*');
    if (auto *words = std::get_if<std::string_view>(&value)) {
        if (item.kind == 'A') text = width ? part(*words, 0, width) : std::string(*words);
    } else if (auto *whole = std::get_if<std::int64_t>(&value); whole && item.kind == 'I') {
        text = std::to_string(*whole);
    } else if (whole && item.kind == 'Z') {
        char digits[20];
        text.assign(digits,
                    std::size_t(std::snprintf(digits, sizeof digits, "%llX", static_cast<unsigned long long>(*whole))));
    } else if (item.kind == 'F' || item.kind == 'E' || item.kind == 'D') {
        auto *single = std::get_if<float>(&value);
        text = realText(item, scale, whole ? double(*whole) : single ? double(*single) : std::get<double>(value));
        std::size_t zero = text[0] == '-';
        if (text.size() > width && text.compare(zero, 2, "0.") == 0 && text.size() > zero + 2) text.erase(zero, 1);
    }
    std::size_t length = characters(text);
    if (item.kind == 'A' && width == 0) return text;
    return length > width ? std::string(width, '*') : std::string(width - length, ' ') + text;
}

std::string freeReal(const char *layout, int digits, double value) {
    std::string text = toText(layout, digits, value);
    if (text.find_first_of(".nN") != text.npos) return text; // nan and inf have an n
    std::size_t e = std::min(text.find('e'), text.size());
    return text.insert(e, ".0");
}

} // namespace

std::string writeRecord(const Format &format, const std::vector<Value> &values) {
    std::string out;
    std::size_t blanks = 0, done = 0; // blanks count only before something that is written
    auto put = [&](std::string_view text) {
        out.append(std::exchange(blanks, 0), ' ');
        out += text;
    };
    auto newLines = [&](int count) { blanks = 0, out.append(std::size_t(count), '\n'); };
    FormatWalk walk(format);
    for (std::size_t before = 0;; before = done) {
        while (auto item = walk.next([&](const FormatItem &other) {
            if (other.kind == 'X')
                blanks += std::size_t(other.repeat);
            else if (other.kind == '/')
                newLines(other.repeat);
            else
                for (std::size_t i = 0; i < other.text.size(); ++i) {
                    put(other.text.substr(i, 1));
                    if (other.text[i] == '\'' && i + 1 < other.text.size() && other.text[i + 1] == '\'') ++i;
                }
        })) {
            if (done == values.size()) return out;
            put(field(*item, walk.scale, values[done++]));
        }
        if (done == values.size() || done == before) return out;
        newLines(1);
        walk.revert();
    }
}

std::string writeFree(const std::vector<Value> &values) {
    std::string out = " ";
    const Value *before = nullptr;
    for (const Value &value : values) {
        auto *text = std::get_if<std::string_view>(&value);
        bool afterNumber = before && !std::holds_alternative<std::string_view>(*before);
        if (text ? afterNumber && !text->starts_with(' ') : before != nullptr) out += ' ';
        if (text)
            out += *text;
        else if (auto *whole = std::get_if<std::int64_t>(&value))
            out += std::to_string(*whole);
        else if (auto *single = std::get_if<float>(&value))
            out += freeReal("%.*g", 7, double(*single));
        else
            out += freeReal("%.*g", 15, std::get<double>(value));
        before = &value;
    }
    return out;
}
