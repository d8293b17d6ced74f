// The main detector: a grid of cells that score energy; and all other sums of a run.
#pragma once
#include "labs/phantom/zones.h"
#include "physics/tally.h"

/// A point's place in the detector is counted from its low corner (СКД), in the phantom from its axis and front (ОСК).
struct MainDetector {
    int NZ = 0, NZI = 0;                      // zone and part that it fills; without a detector NZ is 0
    int NX_DET = 0, NY_DET = 0, NLAY_Z = 0;   // cells
    double X_DET = 0, Y_DET = 0, Z_DET = 0;   // half sizes in X and Y, thickness, cm
    double X0_DET = 0, Y0_DET = 0, ZDET1 = 0; // low corner in the phantom
    int NSB_DET = 0;                          // substance
    double RO = 0;                            // its density, g/cm3

    explicit operator bool() const { return NZ > 0; }
    double DX_DET() const { return 2 * X_DET / NX_DET; }
    double DY_DET() const { return 2 * Y_DET / NY_DET; }
    double DZ_DET() const { return Z_DET / NLAY_Z; }
    double AM_DET() const { return 4 * X_DET * Y_DET * Z_DET * RO; }        // mass, g
    double MVOX_DET() const { return DX_DET() * DY_DET() * DZ_DET() * RO; } // of a cell
    std::size_t cells() const { return std::size_t(NX_DET) * std::size_t(NY_DET) * std::size_t(NLAY_Z); }

    struct Cell {
        int IX, IY, IZ; // from 1
    };
    bool has(const Cell &c) const {
        return c.IX >= 1 && c.IX <= NX_DET && c.IY >= 1 && c.IY <= NY_DET && c.IZ >= 1 && c.IZ <= NLAY_Z;
    }
    std::size_t index(const Cell &c) const { // X runs fastest, then Y
        return std::size_t(c.IX - 1) +
               std::size_t(NX_DET) * (std::size_t(c.IY - 1) + std::size_t(NY_DET) * std::size_t(c.IZ - 1));
    }
    bool holds(const Particle &p) const { return NZ && p.NZ == NZ && p.NZI == NZI; }
    /// The cell of a point of the phantom, on the far faces the last one.
    Cell cell(const Place &p) const;
    /// Distance from a point to the nearest face of its cell.
    double room(const Place &p) const;
    /// Calls piece(index of the cell, cm of way) for each cell on the straight way between two points of the detector.
    template <class Piece> void cross(const Place &from, const Place &to, Piece piece) const;
};

/// The last beam detector among the zones (ДП).
struct BeamDetector {
    int NBD = 0; // number of zones with one
    int NZ = 0;
    double DIST_BD = 0; // from the front of zone NZS_BD, cm
    double M_BD = 0;    // mass of the part that measures, g
};
