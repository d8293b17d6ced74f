// The particles of a history that wait for their turn: two stacks without allocation.
#pragma once
#include "physics/particle.h"
#include <algorithm>
#include <array>

/// Last in, first out. `limit` is the lab's own bound: above it the lab warns and thrifty methods pause, the room is
/// fixed.
class ParticleStore {
public:
    static constexpr int room = 100;

    explicit ParticleStore(int limit = 50)
        : limit(limit) {}

    /// False when the room is full: the caller then deposits the particle's energy on the spot.
    [[nodiscard]] bool push(const Particle &p) {
        if (count == room) return false;
        records[std::size_t(count++)] = p;
        return true;
    }
    Particle take() { return records[std::size_t(--count)]; }
    int size() const { return count; }
    bool empty() const { return count == 0; }
    void clear() { count = 0; }
    /// Records that the lab may still add before its limit; splitting makes no more copies than this.
    int free() const { return std::min(limit, room) - count; }
    const Particle &operator[](int k) const { return records[std::size_t(k)]; } // for the dump at the end of a run

    int limit;

private:
    int count = 0;
    std::array<Particle, room> records;
};

/// The main store SN, and SD for the photons of inner-shell ionisation, which is emptied first.
struct Stores {
    ParticleStore SN, SD;

    bool empty() const { return SN.empty() && SD.empty(); }
    void clear() { SN.clear(), SD.clear(); }
};
