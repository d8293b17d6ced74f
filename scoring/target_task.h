// What the task files of BARRIER, BREMSSTRAHLUNG and FLUX have in common. A lab derives its task from it and reads the
// words in the order of its file. Lists count from 0; zones, layers, rings and substances from 1.
#pragma once
#include "scoring/task_file.h"
#include "scoring/task_options.h"
#include "sources/task_source.h"
#include <memory>

struct TargetTask {
    TargetTask() = default;
    TargetTask(const TargetTask &) = delete; // its source refers to its zones

    ZoneGrid grid;
    int NBZ_NO = 0; // substance that projections 3 and 4 leave out; 0 is none

    std::vector<double> ZRI;                   // planes of the integral results, cm
    int NSTR = 0;                              // the last ring in which results are scored; 0 means all
    int NPE = 0, NPG = 0, NPOZ = 0, NPROT = 0; // above 0: results of electrons, photons, positrons, protons

    std::vector<Field> fields;     // by zone; empty without fields
    RunWords run;                  // NISTM, NIST_PR, NTR, ITZAD
    std::vector<int> SUBST_COLOUR; // SUBST_COLOUR[0] belongs to substance 1
    SimulationOptions options;
    std::unique_ptr<TaskSource> source;

    bool scores(int NP) const {
        return (NP == Particle::photon     ? NPG
                : NP == Particle::electron ? NPE
                : NP == Particle::positron ? NPOZ
                                           : NPROT) > 0;
    }
    /// Radius up to which results are averaged, cm, and its area, cm2.
    double radius() const { return grid.RG[std::size_t(NSTR > 0 ? NSTR : grid.LR) + 1]; }
    double S_REZALT() const { return std::numbers::pi * radius() * radius(); }
    int scoredZones() const { return grid.LZ * (NSTR > 0 ? NSTR : grid.LR); } // the first ones

    /// Up to which radius the lab's results reach, in its words.
    void logScoredPart(Log &log, const std::string &results) const;

protected:
    void readZones(CheckedRecords &in, const Matter &matter, const LayerTexts &alongZ, const LayerTexts &rings);
    /// Of which particles there are differential results.
    void readScoredKinds(CheckedRecords &in);
    /// The block that ends the file; `barriers` are planes of the differential results.
    void readSource(CheckedRecords &in, const std::vector<double> &barriers,
                    const std::filesystem::path &radionuclideBase, Transport &t);
};
