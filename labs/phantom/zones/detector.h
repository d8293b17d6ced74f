// The main detector (ОД): a grid of cells in which energy is scored; and the beam detector (ДП).
#pragma once
#include "labs/phantom/zones/zones.h"
#include <algorithm>
#include <cmath>

/// Places in the detector count from its low corner (СКД), those in the phantom from the axis and the front (ОСК).
struct MainDetector {
    int NZ = 0, NZI = 0;                      // the zone and its part that the detector fills; NZ 0: there is none
    int NX_DET = 1, NY_DET = 1, NLAY_Z = 1;   // cells along X, Y, Z
    double X_DET = 0, Y_DET = 0, Z_DET = 0;   // half sizes along X and Y, thickness, cm
    double X0_DET = 0, Y0_DET = 0, ZDET1 = 0; // the low corner in the phantom
    int NSB_DET = 0;                          // its substance
    double RO = 0;                            // and density, g/cm3

    explicit operator bool() const { return NZ > 0; }
    bool holds(const Particle &p) const { return p.NZ == NZ && p.NZI == NZI && NZ > 0; }

    double DX_DET() const { return 2 * X_DET / NX_DET; }
    double DY_DET() const { return 2 * Y_DET / NY_DET; }
    double DZ_DET() const { return Z_DET / NLAY_Z; }
    double AM_DET() const { return 4 * X_DET * Y_DET * Z_DET * RO; } // mass, g
    std::size_t cells() const { return std::size_t(NX_DET) * std::size_t(NY_DET) * std::size_t(NLAY_Z); }
    double MVOX_DET() const { return AM_DET() / double(cells()); } // of a cell

    /// X runs fastest, then Y; all count from 1.
    std::size_t cell(int IX, int IY, int IZ) const {
        return std::size_t(IX - 1) +
               std::size_t(NX_DET) * (std::size_t(IY - 1) + std::size_t(NY_DET) * std::size_t(IZ - 1));
    }
    std::size_t cell(const Position &p) const {
        return cell(index(0, inCells(0, p.X)), index(1, inCells(1, p.Y)), index(2, inCells(2, p.Z)));
    }
    /// Whether everything within so many cm of a point lies in its cell.
    bool confines(const Position &p, double range) const {
        if (2 * range >= narrowest) return false;
        auto inside = [&](int axis, double x) {
            double at = inCells(axis, x), part = at - int(at), reach = range * perCm[std::size_t(axis)];
            return part > reach && part < 1 - reach;
        };
        return inside(0, p.X) && inside(1, p.Y) && inside(2, p.Z);
    }
    /// Calls piece(cell, share of the way) for each cell on the straight way between two points of the detector.
    template <class Piece> void cross(const Position &from, const Position &to, Piece piece) const;

    /// Takes place, size and substance from its zone.
    void settle(const Phantom &phantom, const Matter &matter);
    /// Sets the numbers of cells, or changes them.
    void divide(int NX, int NY, int NZ);
    /// Sizes and masses of the detector, its layers and cells.
    void write(Log &log) const;

private:
    std::array<double, 3> low{}, perCm{};
    std::array<int, 3> most{1, 1, 1};
    double narrowest = 0; // side of a cell, cm

    double inCells(int axis, double x) const { return (x - low[std::size_t(axis)]) * perCm[std::size_t(axis)]; }
    int index(int axis, double at) const { return std::clamp(int(at), 0, most[std::size_t(axis)] - 1) + 1; }
};

template <class Piece> void MainDetector::cross(const Position &from, const Position &to, Piece piece) const {
    const std::array a{inCells(0, from.X), inCells(1, from.Y), inCells(2, from.Z)};
    const std::array b{inCells(0, to.X), inCells(1, to.Y), inCells(2, to.Z)};
    const std::array first{index(0, a[0]), index(1, a[1]), index(2, a[2])};
    const std::array last{index(0, b[0]), index(1, b[1]), index(2, b[2])};
    std::size_t here = cell(first[0], first[1], first[2]);
    if (here == cell(last[0], last[1], last[2])) return piece(here, 1.);

    struct Axis {
        int at;              // cell, from 1
        int step;            // where to
        double next, by;     // share of the way to the next face, and from face to face
        std::ptrdiff_t jump; // in the index of the cell
    };
    std::array<Axis, 3> axes;
    std::ptrdiff_t jump = 1;
    for (std::size_t i = 0; i < 3; ++i) {
        const int step = b[i] < a[i] ? -1 : 1;
        Axis &axis = axes[i] = {first[i], step, 2, 0, step * jump};
        if (step < 0 && a[i] == axis.at - 1 && axis.at > 1)
            --axis.at, here -= std::size_t(jump); // from a face downwards
        if (axis.at != last[i] && a[i] != b[i]) {
            axis.by = 1 / std::abs(b[i] - a[i]);
            axis.next = std::abs((step < 0 ? axis.at - 1 : axis.at) - a[i]) * axis.by;
        }
        jump *= most[i];
    }
    double done = 0;
    for (;;) {
        std::size_t ahead = axes[2].next <= axes[0].next ? 2 : 0; // through an edge Z comes first, then X
        if (axes[1].next < axes[ahead].next) ahead = 1;
        Axis &axis = axes[ahead];
        if (axis.next >= 1) break;
        piece(here, axis.next - done);
        done = axis.next;
        axis.at += axis.step;
        if (axis.at < 1 || axis.at > most[ahead]) { // rounding: there it ends
            axis.at -= axis.step, axis.next = 2;
            continue;
        }
        here += std::size_t(axis.jump);
        axis.next += axis.by;
    }
    piece(here, 1 - done);
}

/// The last beam detector among the zones; the part that measures is part 1 of its zone.
struct BeamDetector {
    int NBD = 0; // zones with one
    int NZ = 0;
    int line = 0;       // of the task file that gives it
    double DIST_BD = 0; // from the source; from the front of zone NZS_BD when the source lies in the phantom, cm
    double M_BD = 0;    // mass of what measures, g
};
