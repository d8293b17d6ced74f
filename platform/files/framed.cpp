#include "platform/files/framed.h"
#include "platform/files/codepage.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include <cstdint>

namespace fs = std::filesystem;

FramedFile::FramedFile(const fs::path &path, Mode mode)
    : name(onDisk(path)) {
    if (mode == Mode::create) {
        if (fs::exists(name)) fail("уже есть, удалите или переименуйте его");
        file.open(name, std::ios::binary | std::ios::in | std::ios::out | std::ios::trunc);
    } else {
        file.open(name, std::ios::binary | std::ios::in);
    }
    if (!file) fail("не открывается");
}

void FramedFile::read(std::span<std::byte> bytes, std::string_view expected) {
    ++record;
    std::int32_t before = -1, after = -1;
    auto size = std::streamsize(bytes.size());
    file.read(reinterpret_cast<char *>(&before), sizeof before);
    if (before == size) file.read(reinterpret_cast<char *>(bytes.data()), size);
    if (before == size) file.read(reinterpret_cast<char *>(&after), sizeof after);
    if (!file || after != size) fail("запись " + std::to_string(record) + ": ожидается " + std::string(expected));
}

std::string FramedFile::text(std::size_t size, std::string_view expected) {
    std::string bytes(size, ' ');
    read(std::as_writable_bytes(std::span(bytes)), expected);
    return from1251(bytes);
}

bool FramedFile::atEnd() { return file.peek() == std::fstream::traits_type::eof(); }

void FramedFile::write(std::span<const std::byte> bytes) {
    ++record;
    auto length = std::int32_t(bytes.size());
    file.write(reinterpret_cast<const char *>(&length), sizeof length);
    file.write(reinterpret_cast<const char *>(bytes.data()), length);
    file.write(reinterpret_cast<const char *>(&length), sizeof length);
    if (!file) fail("не записан (нет места на диске?)");
}

void FramedFile::write(std::string_view text, std::size_t size) {
    std::string bytes = to1251(fit(text, size));
    write(std::as_bytes(std::span(bytes)));
}

void FramedFile::stepBack() {
    std::int32_t length = -1;
    std::streamoff end = file.tellp();
    file.seekg(end - std::streamoff(sizeof length));
    file.read(reinterpret_cast<char *>(&length), sizeof length);
    std::streamoff begin = end - length - 2 * std::streamoff(sizeof length);
    if (!file || length < 0 || begin < 0) fail("последняя запись не найдена");
    file.seekp(begin);
    --record;
}

void FramedFile::flush() {
    if (!file.flush()) fail("не записан (нет места на диске?)");
}

void FramedFile::fail(std::string_view trouble) { throw LabStop("Файл " + name.string() + " " + std::string(trouble)); }
