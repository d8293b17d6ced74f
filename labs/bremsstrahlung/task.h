// All that a task file of the BREMSSTRAHLUNG lab says. Lists count from 0; layers and substances from 1. The target has
// one ring, so a zone is a layer.
#pragma once
#include "scoring/task_file.h"
#include "scoring/task_options.h"
#include "sources/task_source.h"
#include <memory>

/// Where photon spectra are scored on one side of the target.
struct SpectrumSide {
    static constexpr int mostBarriers = 9, mostDirections = 20;

    std::vector<double> ZSP; // barriers: thicknesses of the target that are looked at, cm
    std::vector<double> TET; // polar angles to the axis, on this side of the target, degrees from 0 to less than 90
    std::vector<double> FI;  // the azimuth of each, degrees

    bool empty() const { return ZSP.empty() || TET.empty(); }
};

struct BremsstrahlungTask {
    /// Reads the file from its layers to its source, checks it and writes it back to the log of `t`. Whatever is wrong
    /// throws LabStop.
    BremsstrahlungTask(RecordReader &in, const std::filesystem::path &radionuclideBase, Transport &t);
    BremsstrahlungTask(const BremsstrahlungTask &) = delete; // its source refers to its zones

    const Matter &matter;
    ZoneGrid grid;
    static constexpr int NSTR = 0; // results count up to the outer radius
    std::vector<char> NOAN_TI; // layers, from 1, in which the spectra get the bremsstrahlung of every hard collision

    std::vector<double> ZRI;    // planes of the integral results, cm
    std::vector<double> ZRI_G;  // their mass depth from the first one, g/cm2
    std::vector<double> ZRI_RO; // their depth in ranges of the source particle; 0 unless the target is homogeneous

    bool ahead = false, back = false; // NPR: on which sides the task wants spectra
    SpectrumSide forward, backward;   // ZSPB TETB FIB, ZSPN TETN FIN
    Bins ES;                          // energies of the spectra, MeV
    std::vector<double> TRFILTR;      // what a filter lets through of each interval; empty without a filter

    std::vector<Field> fields;     // by zone; empty without fields
    RunWords run;                  // NISTM, NIST_PR, NTR, ITZAD
    std::vector<int> SUBST_COLOUR; // SUBST_COLOUR[0] belongs to substance 1
    SimulationOptions options;
    int NPOZ = 0, NPROT = 0; // above 0: integral results of positrons, protons
    std::unique_ptr<TaskSource> source;

    /// Electrons and photons always have integral results.
    bool scores(int NP) const {
        return NP == Particle::positron ? NPOZ > 0 : NP == Particle::proton ? NPROT > 0 : true;
    }
};
