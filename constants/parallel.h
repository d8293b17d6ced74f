// Independent pieces of a calculation on several processor cores.
#pragma once
#include <atomic>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

/// Calls f(0) ... f(count - 1) on up to `threads` cores (0: all). Each piece writes its own places only, so the result
/// is the same for any number of threads. `tick` gets the number of pieces that are ready; it runs in the caller's
/// thread and may throw to give the calculation up. The first exception ends all and is passed on to the caller.
inline void parallelFor(int count, int threads, const std::function<void(int ready)> &tick,
                        const std::function<void(int)> &f) {
    std::atomic<int> next = 0, ready = 0;
    std::exception_ptr failure;
    std::mutex failing;
    auto work = [&](bool caller) {
        try {
            for (int i; (i = next++) < count;) {
                f(i);
                ++ready;
                if (caller && tick) tick(ready);
            }
        } catch (...) {
            next = count;
            std::lock_guard lock(failing);
            if (!failure) failure = std::current_exception();
        }
    };
    if (threads <= 0) threads = int(std::thread::hardware_concurrency());
    {
        std::vector<std::jthread> helpers;
        for (int i = 1; i < std::min(threads, count); ++i) helpers.emplace_back(work, false);
        work(true);
    }
    if (failure) std::rethrow_exception(failure);
}
