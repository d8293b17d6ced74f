#include "platform/files/log.h"
#include "platform/files/codepage.h"
#include "platform/files/stop.h"
#include <utility>

void Log::open(const std::filesystem::path &to) { switchTo(to, Mode::over); }
void Log::append(const std::filesystem::path &to) { switchTo(to, Mode::append); }
void Log::replace(const std::filesystem::path &to) { switchTo(to, Mode::whole); }
void Log::prepare(const std::filesystem::path &to) { switchTo(to, Mode::run); }

// The new file is open before an older one's trouble is reported, so that what follows is not lost.
void Log::switchTo(const std::filesystem::path &to, Mode next) {
    std::lock_guard lock(mutex);
    const std::string untold = end();
    using As = OutputFile::Mode;
    file.emplace(to, next == Mode::over ? As::over : next == Mode::append ? As::append : As::beside);
    name = to, mode = next;
    writing = true, prepared = mode == Mode::run;
    if (!untold.empty()) file->write(untold), file->flush();
    tell();
}

void Log::close() {
    std::lock_guard lock(mutex);
    end();
    tell();
}

void Log::tell() {
    waits = false;
    if (!fault.empty()) throw LabStop(std::exchange(fault, ""));
}

std::filesystem::path Log::path() const {
    std::lock_guard lock(mutex);
    return name;
}

bool Log::written() const {
    std::lock_guard lock(mutex);
    return file && fault.empty() && !prepared;
}

std::size_t Log::size() const {
    std::lock_guard lock(mutex);
    return file ? file->size() : 0;
}

std::size_t Log::leaveOut(std::size_t from, std::size_t to) {
    std::lock_guard lock(mutex);
    if (file && !prepared) attempt([&] { from = file->leaveOut(from, to); });
    return from;
}

void Log::attempt(const std::function<void()> &work) {
    fault.clear();
    try {
        work();
    } catch (const LabStop &stop) { fault = stop.what(); }
    waits = !fault.empty();
}

/// Returns what a run has said that came to nothing.
std::string Log::end() {
    const bool nothing = prepared.exchange(false);
    writing = false;
    name.clear();
    std::string said;
    if (!file) return said;
    attempt([&] { nothing ? void(said = file->content()) : file->close(); });
    file.reset();
    return said;
}

void Log::takeName() {
    std::lock_guard lock(mutex);
    if (!prepared.exchange(false)) return;
    attempt([&] { file->takeName(); });
}

void Log::put(const std::string &record) { send(to1251(record) + "\n"); }

void Log::send(const std::string &more) {
    std::lock_guard lock(mutex);
    if (!file) return;
    attempt([&] {
        file->write(more);
        if (mode != Mode::whole && together == 0) prepared ? file->flush() : file->takeName();
    });
}
