#include "platform/files/log.h"
#include "platform/files/codepage.h"
#include "platform/files/stop.h"
#include <utility>

void Log::open(const std::filesystem::path &to) { switchTo(to, OutputFile::Mode::over); }
void Log::append(const std::filesystem::path &to) { switchTo(to, OutputFile::Mode::append); }
void Log::replace(const std::filesystem::path &to) { switchTo(to, OutputFile::Mode::whole); }

// The new file is open before an older one's trouble is reported, so that what follows is not lost.
void Log::switchTo(const std::filesystem::path &to, OutputFile::Mode mode) {
    std::lock_guard lock(mutex);
    end();
    file.emplace(to, mode);
    name = to;
    writing = true;
    if (!trouble.empty()) throw LabStop(std::exchange(trouble, ""));
}

void Log::close() {
    std::lock_guard lock(mutex);
    end();
    if (!trouble.empty()) throw LabStop(std::exchange(trouble, ""));
}

std::filesystem::path Log::path() const {
    std::lock_guard lock(mutex);
    return name;
}

bool Log::written() const {
    std::lock_guard lock(mutex);
    return file && trouble.empty();
}

bool Log::sound() const {
    std::lock_guard lock(mutex);
    return trouble.empty();
}

void Log::end() {
    writing = false;
    name.clear();
    if (!file) return;
    try {
        if (trouble.empty()) file->close();
    } catch (const LabStop &stop) { trouble = stop.what(); }
    file.reset();
}

void Log::put(const std::string &record) {
    std::lock_guard lock(mutex);
    if (!file || !trouble.empty()) return;
    try {
        file->write(to1251(record) + "\n");
        file->flush();
    } catch (const LabStop &stop) { trouble = stop.what(); }
}
