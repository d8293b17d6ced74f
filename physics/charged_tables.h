// The constants of one substance for one kind of charged particle, as a step reads them: everything that belongs to an
// energy lies together, and is found without a search by energy, residual range or way.
#pragma once
#include "constants/tables.h"
#include "physics/angular_table.h"
#include "physics/energy_index.h"
#include <algorithm>
#include <vector>

/// One point of the energy grid: one cache line. What is gathered counts from the lowest energy up. Lengths in g/cm2.
struct alignas(64) ChargedRow {
    double E;             // MeV
    double Rn;            // residual range
    double way;           // hard collisions, gathered
    float perE, perRn;    // 1 over the distances of E and Rn to the next row
    float turned = 0;     // mean 1 - cos theta of soft collisions, gathered
    float longest;        // longest step that the scattering model allows: SMM, for protons SMP
    float collisions = 0; // OM0: elastic collisions in that step
    float screening = 0;  // square of the screening angle over 2, as 1 - cos theta
    float kShell = 0;     // ionisations of K and L shells, gathered
    float lShell = 0;
};

/// Cross-sections of the hard collisions at one point of the grid, cm2/g.
struct HardRow {
    double ionisation;   // delta electrons above EB: Moller, Bhabha
    double radiation;    // bremsstrahlung above EBR
    double annihilation; // positrons, in flight
};

/// A place between two points of the grid.
struct ChargedPoint {
    const ChargedRow *row;
    double part; // 0 at row[0], 1 at row[1]

    template <class Number> double operator()(Number ChargedRow::*column) const {
        return row[0].*column + part * (row[1].*column - row[0].*column);
    }
};

class ChargedTable {
public:
    ChargedTable() = default;
    ChargedTable(const Constants &constants, int NB, int NP);

    /// The place of an energy whose interval of the grid is known.
    ChargedPoint at(double E, int interval) const {
        const ChargedRow *row = &rows[std::size_t(interval * finer)];
        if (finer > 1) row += std::clamp(int((E - row->E) * row->perE), 0, finer - 1);
        return {row, (E - row->E) * row->perE};
    }
    /// The place of a residual range; ranges below the first point's get that point.
    ChargedPoint atRange(double R) const {
        const ChargedRow *row = &rows[std::size_t(ranges(R))];
        return {row, std::max((R - row->Rn) * row->perRn, 0.)};
    }
    /// The place where so many hard collisions are gathered; at least the first point.
    ChargedPoint atWay(double way) const {
        if (1 + way <= 1) return {rows.data(), 0};
        const ChargedRow *row = &rows[std::size_t(ways(1 + way))];
        return {row, (way - row->way) / (row[1].way - row->way)};
    }

    /// The path on which soft collisions turn the particle so far in the mean (1 - cos theta).
    double pathOfTurn(ChargedPoint at, double turn) const {
        return turn / (double(at.row[1].turned - at.row->turned) * at.row->perRn); // endless for protons
    }
    /// How single collisions of electrons and positrons turn far.
    const LargeTurn &largeTurn(ChargedPoint at) const { return large[std::size_t(at.row - rows.data())]; }

    /// No X-rays of inner shells above the photons' cut-off EGL come from particles of less energy.
    double silentBelow(double EGL) const {
        return IL >= EGL ? std::max(L1, EGL) : IK >= EGL ? std::max(K1, EGL) : 1e30;
    }

    std::vector<ChargedRow> rows; // the points of the grid, and those between them
    int finer = 1;                // equal parts of each interval of the grid
    EnergyIndex ranges;           // finds a residual range among the rows
    EnergyIndex ways;             // finds 1 + way: many rows stand at 0, where no collision is hard
    std::vector<HardRow> hard;    // the same points, electrons and positrons
    AngularTable angles;          // electrons and positrons
    std::vector<LargeTurn> large; // the same points, electrons and positrons
    double Z = 0, ZA = 0;         // mean atomic number, (Z/A)eff
    double EMIGS = 0, EMAGS = 0;  // energies between which `angles` and the displacements hold, MeV
    double IK = 0, IL = 0;        // largest K and L edge among the elements that have the shell, else 0
    double K1 = 0, L1 = 0;        // smallest ones
    double K4 = 0;                // elastic collisions of protons: a sum over the elements

private:
    void prepareLookUps();
};
