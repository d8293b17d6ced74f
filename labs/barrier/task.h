// All that a task file of the BARRIER lab says. Lists count from 0; zones, layers, rings and substances from 1.
#pragma once
#include "scoring/task_file.h"
#include "scoring/task_options.h"
#include "sources/task_source.h"
#include <memory>

struct BarrierTask {
    /// Reads the file from its zones to its source, checks it and writes it back to the log of `t`. `type` is the word
    /// of its first line: a "simple" task has no options. Whatever is wrong throws LabStop.
    BarrierTask(RecordReader &in, const std::string &type, const std::filesystem::path &radionuclideBase, Transport &t);
    BarrierTask(const BarrierTask &) = delete; // its source refers to its zones

    ZoneGrid grid;
    int NBZ_NO = 0; // substance that projections 3 and 4 leave out

    std::vector<double> ZRI;    // planes of the integral results, cm
    std::vector<double> ZRIM;   // their mass depth along the axis from the first one, g/cm2
    std::vector<double> ZRI_RO; // their depth in ranges of the source particle; 0 unless the barrier is homogeneous
    std::vector<double> ZRD;    // barriers behind which differential results are scored, cm
    int NALB = -1;              // differential albedo: below 0 none, 0 of the whole, k of the part up to ZRD[k - 1]
    int NSTR = 0;               // the last ring in which results are scored; 0 means all

    // Of the differential results; empty where the task wants none.
    Bins FE, FT, FR, FTT; // energies in MeV, angles in degrees, radii in cm, times in ns
    int NPSP_T = 0;       // above 0: spectra of electrons and photons between the angles T1_SP and T2_SP, degrees
    double T1_SP = 0, T2_SP = 0;
    int NPE = 0, NPG = 0, NPOZ = 0, NPROT = 0; // above 0: scored for electrons, photons, positrons, protons

    std::vector<Field> fields;     // by zone; empty without fields
    RunWords run;                  // NISTM, NIST_PR, NTR, ITZAD
    std::vector<int> SUBST_COLOUR; // SUBST_COLOUR[0] belongs to substance 1
    SimulationOptions options;
    std::unique_ptr<TaskSource> source;

    /// Differential results are kept in slots: one for each barrier, then one for the particles that are sent back.
    int slots() const { return ZRD.empty() && NALB < 0 ? 0 : int(ZRD.size()) + (NALB >= 0); }
    int albedoSlot() const { return int(ZRD.size()); }
    bool scores(int NP) const { return std::array{NPG, NPE, NPOZ, NPROT}[std::size_t(NP)] > 0; }
    /// Radius of the area over which results behind the planes are averaged, cm.
    double RSCORE() const { return grid.RG[std::size_t(NSTR > 0 ? NSTR : grid.LR) + 1]; }
};
