// Flights and the planes Z = const that they cross.
#pragma once
#include <algorithm>
#include <limits>
#include <span>

/// How many planes lie behind a particle at Z, as it came from the front. On a plane that is one of the first `crossed`
/// it has crossed it; a source on a plane has that plane still ahead.
inline int planesBehind(std::span<const double> planes, double Z, int crossed) {
    int k = int(std::lower_bound(planes.begin(), planes.end(), Z) - planes.begin());
    return k < std::min(crossed, int(planes.size())) && planes[std::size_t(k)] == Z ? k + 1 : k;
}

/// The planes on both sides of a place between them. Most questions come from the same gap as the last one.
struct PlaneGap {
    double from = 0, to = 0;
    int behind = 0; // planes up to `from`

    bool holds(double Z) const { return Z > from && Z < to; }
    static PlaneGap at(std::span<const double> planes, int behind) {
        constexpr double far = std::numeric_limits<double>::infinity();
        return {behind > 0 ? planes[std::size_t(behind) - 1] : -far,
                behind < int(planes.size()) ? planes[std::size_t(behind)] : far, behind};
    }
};

/// Cuts a flight from Z to Z1 at ascending planes. Calls piece(k, from, to) for its part with k planes behind it, and
/// crossing(k, at) for each plane k, counted from 0; from, to and at are shares of the flight, from 0 to 1. `behind`
/// planes lie behind the particle at its start: they, not rounding, decide whether a start on a plane has to cross it.
/// A flight forward that ends on a plane has crossed it, one backward has not. Returns the planes behind its end.
template <class Piece, class Crossing>
int cutAtPlanes(std::span<const double> planes, int behind, double Z, double Z1, Piece piece, Crossing crossing) {
    const bool forward = Z1 >= Z;
    const int next = forward ? 0 : -1, end = forward ? int(planes.size()) : 0, step = forward ? 1 : -1;
    for (double done = 0;; behind += step) {
        const int plane = behind + next;
        const bool crosses = behind != end && (planes[std::size_t(plane)] <= Z1) == forward;
        auto share = [&] { return Z1 == Z ? 0 : (planes[std::size_t(plane)] - Z) / (Z1 - Z); };
        const double at = crosses ? std::min(1., std::max(done, share())) : 1;
        piece(behind, done, at);
        if (!crosses) return behind;
        crossing(plane, at);
        done = at;
    }
}
