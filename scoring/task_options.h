// How a task wants its particles followed: the options that several labs read, record by record.
#pragma once
#include "physics/shell_ionisation.h"
#include "physics/steps/weights.h"
#include "physics/zones.h"
#include "sources/checked_records.h"

struct SimulationOptions {
    double DSMPER = 0.75;          // a boundary beyond this share of a charged particle's step waits for the next one
    int NEPG = 1;                  // above 0: the energy of photons below their cut-off is deposited where they end
    ShellOptions K, L;             // ionisation by electrons and positrons: NIEK NKMTD, NIEL NLMTD
    ShellOptions protonK, protonL; // by protons
    WeightOptions weights;
    double QGR = 1e-15; // weight floor
};

/// Texts in which the labs differ.
struct OptionTexts {
    const char *DSMPER, *NFOT, *NTORM, *NZON, *NZVR, *QGR, *layer;
};

/// What the log tells of DSMPER; `range` is what the lab says that it may be.
void logBoundaryShare(Log &log, double DSMPER, const char *range);
/// The same of the ionisation of one shell.
struct ShellTexts {
    const char *flag, *flagName, *method, *methodName;
};
void logShell(Log &log, const ShellTexts &texts, int on, int mode);

// One record each, with its echo and its checks.
/// DSMPER; the usual `least` leaves out 0.1 itself.
double readBoundaryShare(CheckedRecords &in, const char *range, double least = 0.1f);
int readPhotonEnd(CheckedRecords &in);                           // NEPG
void readShells(CheckedRecords &in, SimulationOptions &options); // four records
void readElectronSplitting(CheckedRecords &in, WeightOptions &weights);
void readPhotonSplitting(CheckedRecords &in, WeightOptions &weights);
void readPhotoabsorption(CheckedRecords &in, WeightOptions &weights, const OptionTexts &texts);
void readBremsstrahlung(CheckedRecords &in, WeightOptions &weights, const OptionTexts &texts);
void readAnnihilation(CheckedRecords &in, WeightOptions &weights, bool withNTORM = true); // whether the lab has both
void readAveragedZones(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts);
void readForcedLayers(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts);
void readStretchedPath(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts);
void readWeightFloor(CheckedRecords &in, SimulationOptions &options, const OptionTexts &texts);
/// The limits of the two stores, which are the same in every lab.
void logStoreLimits(Log &log);
/// What the track view shows at first, cm.
void logViewWindow(Log &log, const ZoneGrid &grid);
