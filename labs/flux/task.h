// All that a task file of the FLUX lab says. Lists count from 0; zones, layers, rings and substances from 1.
#pragma once
#include "labs/flux/response.h"
#include "scoring/task_file.h"
#include "scoring/task_options.h"
#include "sources/task_source.h"
#include <memory>

struct FluxTask {
    /// Reads the file from its zones to its source, checks it and writes it back to the log of `t`. Whatever is wrong
    /// throws LabStop.
    FluxTask(RecordReader &in, const std::filesystem::path &radionuclideBase, Transport &t);
    FluxTask(const FluxTask &) = delete; // its source refers to its zones

    ZoneGrid grid;
    int NBZ_NO = 0; // substance that projections 3 and 4 leave out

    std::vector<double> ZRI; // planes of the integral results, cm
    std::vector<double> ZRD; // bounds of the layers for differential results, cm
    struct Layer {
        double from, to; // ZSPS_BEG, ZSPS_END, cm
    };
    std::vector<Layer> layers;    // those that have them; each has a slot for its results
    std::vector<int> NSPS = {-1}; // slot of the layer that begins behind so many of the bounds; -1 for none
    int NALB = 0;                 // above 0: the last slot is for particles that leave through the front face
    int NSTR = 0;                 // the last ring in which results are scored; 0 means all

    // Of the differential results; empty where the task wants none.
    Bins FE, FT, FR;                           // energies in MeV, angles in degrees, radii in cm
    int NPE = 0, NPG = 0, NPOZ = 0, NPROT = 0; // above 0: scored for electrons, photons, positrons, protons

    ResponseTask response;
    std::vector<Field> fields;     // by zone; empty without fields
    RunWords run;                  // NISTM, NIST_PR, NTR, ITZAD
    std::vector<int> SUBST_COLOUR; // SUBST_COLOUR[0] belongs to substance 1
    SimulationOptions options;
    std::unique_ptr<TaskSource> source;

    int slots() const { return int(layers.size()) + (NALB > 0); }
    int albedoSlot() const { return int(layers.size()); }
    /// Thickness over which the results of a slot are averaged, cm; for the albedo 1.
    double thickness(int slot) const {
        return slot == albedoSlot() ? 1 : layers[std::size_t(slot)].to - layers[std::size_t(slot)].from;
    }
    bool scores(int NP) const { return std::array{NPG, NPE, NPOZ, NPROT}[std::size_t(NP)] > 0; }
    /// Radius up to which results are averaged, cm, and its area, cm2.
    double radius() const { return grid.RG[std::size_t(NSTR > 0 ? NSTR : grid.LR) + 1]; }
    double S_REZALT() const { return std::numbers::pi * radius() * radius(); }
};
