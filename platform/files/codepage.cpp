#include "platform/files/codepage.h"
#include <algorithm>
#include <cstdint>

namespace {

// Unicode of the bytes 0x80 to 0xBF of code page 1251; 0xC0 to 0xFF are the letters from U+0410 on.
constexpr char16_t middle[64] = {
    0x0402, 0x0403, 0x201A, 0x0453, 0x201E, 0x2026, 0x2020, 0x2021, 0x20AC, 0x2030, 0x0409, 0x2039, 0x040A,
    0x040C, 0x040B, 0x040F, 0x0452, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, 0x0098, 0x2122,
    0x0459, 0x203A, 0x045A, 0x045C, 0x045B, 0x045F, 0x00A0, 0x040E, 0x045E, 0x0408, 0x00A4, 0x0490, 0x00A6,
    0x00A7, 0x0401, 0x00A9, 0x0404, 0x00AB, 0x00AC, 0x00AD, 0x00AE, 0x0407, 0x00B0, 0x00B1, 0x0406, 0x0456,
    0x0491, 0x00B5, 0x00B6, 0x00B7, 0x0451, 0x2116, 0x0454, 0x00BB, 0x0458, 0x0405, 0x0455, 0x0457,
};

/// Takes the character at `at` and moves past it; a byte that belongs to none counts as one character.
char32_t next(std::string_view utf8, std::size_t &at) {
    auto byte = [&](std::size_t i) { return i < utf8.size() ? std::uint8_t(utf8[i]) : 0; };
    char32_t first = byte(at++);
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    char32_t code = more ? first & (0x3F >> more) : first;
    for (; more && (byte(at) & 0xC0) == 0x80; --more) code = code << 6 | (byte(at++) & 0x3F);
    return code;
}

void append(std::string &utf8, char32_t code) {
    if (code < 0x80) {
        utf8 += char(code);
    } else if (code < 0x800) {
        utf8 += char(0xC0 | code >> 6);
        utf8 += char(0x80 | (code & 0x3F));
    } else {
        if (code < 0x10000) {
            utf8 += char(0xE0 | code >> 12);
        } else {
            utf8 += char(0xF0 | code >> 18);
            utf8 += char(0x80 | (code >> 12 & 0x3F));
        }
        utf8 += char(0x80 | (code >> 6 & 0x3F));
        utf8 += char(0x80 | (code & 0x3F));
    }
}

} // namespace

std::string to1251(std::string_view utf8) {
    std::string out;
    out.reserve(utf8.size());
    for (std::size_t at = 0; at < utf8.size();) {
        char32_t code = next(utf8, at);
        if (code < 0x80) {
            out += char(code);
        } else if (code >= 0x410 && code < 0x450) {
            out += char(code - 0x410 + 0xC0);
        } else {
            auto found = std::find(std::begin(middle), std::end(middle), code);
            out += found == std::end(middle) ? '?' : char(0x80 + (found - middle));
        }
    }
    return out;
}

std::string from1251(std::string_view bytes) {
    std::string out;
    out.reserve(bytes.size() * 2);
    for (char c : bytes) {
        auto byte = std::uint8_t(c);
        append(out, byte < 0x80 ? byte : byte < 0xC0 ? middle[byte - 0x80] : char32_t(byte - 0xC0 + 0x410));
    }
    return out;
}

std::string fromFile(std::string_view bytes) {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    if (bytes.starts_with(mark)) return std::string(bytes.substr(mark.size()));
    for (std::size_t at = 0; at < bytes.size();) { // Russian words in code page 1251 are no sound UTF-8
        std::size_t from = at;
        char32_t code = next(bytes, at);
        std::size_t length = code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
        if (at - from != length || (length == 1 && std::uint8_t(bytes[from]) >= 0x80)) return from1251(bytes);
    }
    return std::string(bytes);
}

std::size_t characters(std::string_view utf8) {
    return std::size_t(std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string part(std::string_view utf8, std::size_t first, std::size_t count) {
    std::size_t at = 0;
    while (first-- && at < utf8.size()) next(utf8, at);
    std::size_t from = at;
    while (count-- && at < utf8.size()) next(utf8, at);
    return std::string(utf8.substr(from, at - from));
}

std::string fit(std::string_view utf8, std::size_t width) {
    std::string out = part(utf8, 0, width);
    out.append(width - characters(out), ' ');
    return out;
}

std::string trimmed(std::string_view utf8) {
    std::size_t end = utf8.find_last_not_of(' ');
    return std::string(utf8.substr(0, end + 1));
}

std::string lowerCase(std::string_view utf8) {
    std::string out;
    for (std::size_t at = 0; at < utf8.size();) {
        char32_t c = next(utf8, at);
        bool latin = c >= 'A' && c <= 'Z', cyrillic = c >= 0x410 && c < 0x430, yo = c >= 0x400 && c < 0x410;
        append(out, latin || cyrillic ? c + 32 : yo ? c + 80 : c);
    }
    return out;
}
