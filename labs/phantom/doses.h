// The doses of a PHANTOM run: what the report, the pictures and the result panel show of its sums.
#pragma once
#include "labs/phantom/scores.h"

/// A result with its standard error.
struct Dose {
    double value = 0, error = 0;
    Dose operator*(double factor) const { return {value * factor, error * factor}; }
};

struct PhantomDoses {
    /// Brings everything up to date with the sums, unless no history has been added since. A new run begins with new
    /// doses.
    void PHAN_DCALC(const PhantomTask &task, const PhantomScores &scores, std::int64_t NIST);

    /// Mean energy in a cell in MeV and its variance.
    struct Mean {
        double value, variance;
    };
    static Mean cell(const PhantomScores &scores, std::size_t cell, std::int64_t NIST);

    struct Highest : Dose { // Gy per particle
        Place centre;       // of the cell in the detector, mm
        MainDetector::Cell cell{1, 1, 1};
    };
    std::int64_t NIST_D = -1;           // histories that the results belong to
    std::vector<Dose> EMAX_XY, EMAX_YZ; // highest cell of each layer (along Z) and column (along X), from 0
    Highest DMAX_DET;
    std::vector<Mean> layers;              // energy in each whole layer along Z
    Dose D_FD, DO_BD;                      // at the focal point and in the beam detector
    std::vector<Dose> DFOC_U;              // focal dose from each given direction
    Dose DR_FD, TFD, DRMAX_DET, DTMAX_DET; // rates, Gy/s; time to the wanted focal dose, s; highest dose in it, Gy

    struct RegionDose {
        std::vector<Dose> IDLAREA, DLAREA; // by layer: energy, J; mean dose, Gy; all per particle
        Dose IDAREA, DAREA;                // of the whole region
        double AML_AREA = 0, AM_AREA = 0;  // mass of a layer and of all, kg
    };
    std::vector<RegionDose> regions;

    /// Rate at a place, by the dose rate of the beam detector; and the dose there during TFD.
    Dose rate(const PhantomTask &task, Dose dose) const;
    Dose during(Dose rate) const;
};
