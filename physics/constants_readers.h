// The constants file of a run: which one, what the log tells of it, and the cut-off energies that follow from it.
#pragma once
#include "physics/matter.h"
#include <filesystem>
#include <memory>

class Log;
struct Transport;

/// The constants that the program holds. They stay from run to run, so a fixed file is not read twice in a row.
struct LoadedConstants {
    std::unique_ptr<Constants> tables = std::make_unique<Constants>();
    std::unique_ptr<Matter> matter; // the same, prepared for the steps
    int NDAT = 0;                   // number of the fixed file that the tables hold, 0 for any other
};

struct Cutoffs { // MeV
    double EEL, EGL, EPL;

    void applyTo(Transport &t) const;
};

/// For the labs that are driven by dialogs: dat1demo.fce to dat4demo.fce in `folder`, chosen by the source energy E0.
/// Where a field may bring particles to a higher energy, it is the first file from there on that reaches it, if any.
/// Throws LabStop when the file is missing or damaged.
Cutoffs DN_CONST(LoadedConstants &constants, double E0, const std::filesystem::path &folder, Log &log,
                 double highest = 0);

/// For the labs with task files, which name their constants file; the user may raise the cut-offs afterwards.
Cutoffs ZRN2_CONST(LoadedConstants &constants, const std::filesystem::path &file, Log &log);
