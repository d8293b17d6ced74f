#include "platform/files/output.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"

namespace fs = std::filesystem;

OutputFile::OutputFile(const fs::path &file, Mode mode)
    : name(onDisk(file))
    , written(name) {
    if (mode == Mode::whole) written += ".part";
    out.open(written, std::ios::binary | (mode == Mode::append ? std::ios::app : std::ios::trunc));
    if (!out || fs::is_directory(name)) throw LabStop("Файл не открывается для записи: " + name.string());
}

OutputFile::~OutputFile() {
    std::error_code none;
    if (out.is_open() && written != name) out.close(), fs::remove(written, none);
}

void OutputFile::write(std::string_view bytes) {
    if (!out.write(bytes.data(), std::streamsize(bytes.size()))) fail();
}

void OutputFile::write(std::span<const std::byte> bytes) {
    write(std::string_view(reinterpret_cast<const char *>(bytes.data()), bytes.size()));
}

void OutputFile::flush() {
    if (!out.flush()) fail();
}

void OutputFile::close() {
    out.close();
    std::error_code error;
    if (out && written != name) fs::rename(written, name, error);
    if (!out || error) fail();
}

void OutputFile::fail() {
    std::error_code none;
    if (written != name) out.close(), fs::remove(written, none);
    throw LabStop("Файл не записан (нет места на диске?): " + name.string());
}
