// bench KIND ENERGY SUBSTANCE THICKNESS [options]: histories a second on one core, and what becomes of the energy.
#include "tests/pencil_beam.h"
#include "constants/file.h"
#include <chrono>
#include <cstdio>
#include <cstring>
#include <string_view>

namespace {

constexpr const char *usage = R"(bench KIND ENERGY SUBSTANCE THICKNESS [options]
  KIND        photon, electron, positron or proton
  ENERGY      MeV
  SUBSTANCE   name or number of a substance of the constants files
  THICKNESS   of the cylinder along the beam, cm; its radius is 50 cm
  --histories N       100000 unless given
  --seed N            start point of the random numbers
  --cutoff MEV        0.01 unless given
  --local-electrons   the energy of electrons stays where they start
  --slabs N           deposited energy by depth
  --constants FILE    instead of the file for this energy
)";

double seconds(auto &&work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// A loop of fixed work, to compare figures of different machines and days.
double yardstick() {
    volatile double sum = 0;
    return seconds([&] {
        std::uint64_t x = 88172645463325252u;
        double s = 0;
        for (int i = 0; i < 40'000'000; ++i) {
            x ^= x << 13, x ^= x >> 7, x ^= x << 17;
            double u = double((x >> 11) + 1) * 0x1p-53;
            s -= std::log(u) * std::sqrt(u);
        }
        sum = s;
    });
}

} // namespace
