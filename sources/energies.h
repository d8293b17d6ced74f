#pragma once
#include "sources/checked_records.h"
#include "sources/distribution.h"

/// The energy of a source particle: one energy, a Gaussian line, or a spectrum. Spectra may be sampled evenly or
/// exponentially instead of as they occur; the weight makes up for it.
struct Energies {
    enum Kind { mono, line, function, histogram } kind = mono;
    double E0 = 1, SIGMA = 0; // MeV
    int NSW = 0;              // below 1 as they occur, 1 evenly, 2 (functions only) as exp(-ANSW2 E)
    double ANSW2 = 0;
    Distribution spectrum;
    int room = 100;                                                  // points or intervals of a spectrum
    Format given = "(5(1P,E14.5))", normalised = "(1P,3(E12.5,1X))"; // their rows in the log

    /// The records of a spectrum; a histogram may set the start weight Q0 to its area.
    void readSpectrum(CheckedRecords &block, double &Q0);
    /// Returns the energy and sets its weight.
    double draw(Random &random, double &WIST) const;

private:
    void readExponent(CheckedRecords &block);
};
