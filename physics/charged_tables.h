// The constants of one substance for one kind of charged particle, as a step reads them: everything that belongs to an
// energy lies together, and the way from one energy to a lower one is a short walk, not a search.
#pragma once
#include "constants/tables.h"
#include "physics/angular_table.h"
#include <array>
#include <vector>

/// One point of the energy grid: one cache line. What is gathered counts from the lowest energy up. Lengths in g/cm2.
struct alignas(64) ChargedRow {
    double E;          // MeV
    double Rn;         // residual range
    double way;        // hard collisions, gathered
    double turned;     // mean 1 - cos theta of soft collisions, gathered
    double longest;    // longest step that the scattering model allows: SMM, for protons SMP
    double collisions; // OM0: elastic collisions in that step
    float screening;   // square of the screening angle over 2, as 1 - cos theta
    float kShell = 0;  // ionisations of K and L shells, gathered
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
        const ChargedRow *row = &rows[std::size_t(interval)];
        return {row, (E - row->E) / (row[1].E - row->E)};
    }

    /// The place of an energy that is close to another place.
    ChargedPoint near(ChargedPoint place, double E) const {
        const ChargedRow *row = place.row, *last = &rows[gridPoints - 2];
        while (E > row[1].E && row < last) ++row;
        while (E < row->E && row > rows.data()) --row;
        return {row, (E - row->E) / (row[1].E - row->E)};
    }

    /// The place at or below `from` where a column that rises with energy has a given value; at least the first point.
    ChargedPoint down(ChargedPoint from, double ChargedRow::*column, double value) const {
        const ChargedRow *row = from.row;
        while (value < row->*column) {
            if (row == rows.data()) return {row, 0};
            --row;
        }
        return {row, (value - row->*column) / (row[1].*column - row->*column)};
    }

    std::vector<ChargedRow> rows; // gridPoints of them
    std::vector<HardRow> hard;    // the same points, electrons and positrons
    AngularTable angles;          // electrons and positrons
    double Z = 0, ZA = 0;         // mean atomic number, (Z/A)eff
    double EMIGS = 0, EMAGS = 0;  // energies between which `angles` and the displacements hold, MeV
    double IK = 0, IL = 0;        // largest K and L edge among the elements that have the shell, else 0
    double K4 = 0;                // elastic collisions of protons: a sum over the elements
};
