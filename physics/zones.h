// Layered cylinder: planes Z = const cut it into layers, coaxial cylinders into rings; a zone is a layer of a ring.
// All indices count from 1, as the task files do; entry 0 of the arrays is unused.
#pragma once
#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

struct Transport;

/// Uniform fields of a zone. What a zone lacks is zero.
struct Field {
    int kind = 0;              // 0 none, 1 electric, 2 magnetic, 3 both
    std::array<double, 3> E{}; // MV/cm
    std::array<double, 3> B{}; // tesla
};
/// For labs without fields: their steps know it when they are compiled.
struct NoField : Field {
    static constexpr int kind = 0;
};

/// What is typed as one of these ascending bounds is that bound, whatever the sum of thicknesses makes of its last
/// digit.
inline double onBound(std::span<const double> bounds, double Z) {
    std::size_t i = 0; // of the nearest
    while (i + 1 < bounds.size() && bounds[i + 1] - Z < Z - bounds[i]) ++i;
    return std::abs(Z - bounds[i]) < 1e-9 * bounds[i] ? bounds[i] : Z;
}

struct ZoneGrid {
    int LZ = 1, LR = 1;           // layers, at most 100, and rings, at most 99
    std::array<double, 102> ZG{}; // layer IZ lies between ZG[IZ] and ZG[IZ + 1]; ZG[1] = 0 is the front face
    std::array<double, 101> RG{}; // ring IR lies between RG[IR] and RG[IR + 1]; RG[1] = 0 is the axis
    std::vector<int> HOMEP{0, 1}; // substance of each zone

    int zones() const { return LZ * LR; }
    int ring(int NZ) const { return NZ <= LZ ? 1 : (NZ - 1) / LZ + 1; }
    int layer(int NZ) const { return NZ - (ring(NZ) - 1) * LZ; }
    void enter(Transport &t) const; // IZ and IR follow the particle's zone
    /// Whether a point lies inside a zone, not on its boundary.
    bool holds(int IZ, int IR, double X, double Y, double Z) const {
        auto iz = std::size_t(IZ), ir = std::size_t(IR);
        double R2 = X * X + Y * Y;
        return Z > ZG[iz] && Z < ZG[iz + 1] && R2 < RG[ir + 1] * RG[ir + 1] && (IR == 1 || R2 > RG[ir] * RG[ir]);
    }
    /// Distance from a point in a zone to the nearest part of its boundary.
    double room(int IZ, int IR, double X, double Y, double Z) const {
        auto iz = std::size_t(IZ), ir = std::size_t(IR);
        double R = std::sqrt(X * X + Y * Y), across = RG[ir + 1] - R;
        return std::min({Z - ZG[iz], ZG[iz + 1] - Z, IR == 1 ? across : std::min(across, R - RG[ir])});
    }
    std::span<const double> faces() const { return {&ZG[1], std::size_t(LZ) + 1}; } // of the layers
    double length() const { return ZG[std::size_t(LZ) + 1]; }
    double radius() const { return RG[std::size_t(LR) + 1]; }
};

/// Where a straight flight meets its zone's boundary.
struct Boundary {
    double AL;      // cm to the boundary, -1 when the flight ends inside the zone
    int NZ1;        // zone behind it, or an exit code of Particle::NZ
    bool ok = true; // false: the geometry found no way out (reported in the log)
};

/// The first boundary on a flight of S cm from the current particle along its direction; needs IZ, IR of its zone.
Boundary GEOM(const ZoneGrid &grid, Transport &t, double S);

/// Settles the zone of a step's end (secondary slot) that lies on or just beyond a boundary. False when it is nowhere.
bool PRZR(const ZoneGrid &grid, Transport &t);
