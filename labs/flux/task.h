// All that a task file of the FLUX lab says.
#pragma once
#include "labs/flux/response.h"
#include "scoring/target_task.h"

struct FluxTask : TargetTask {
    /// Reads the file from its zones to its source, checks it and writes it back to the log of `t`. Whatever is wrong
    /// throws LabStop.
    FluxTask(RecordReader &in, const std::filesystem::path &radionuclideBase, Transport &t);

    std::vector<double> ZRD; // bounds of the layers for differential results, cm
    struct Layer {
        double from, to; // cm
    };
    std::vector<Layer> layers;    // those that have them; each has a slot for its results
    std::vector<int> NSPS = {-1}; // slot of the layer that begins behind so many of the bounds; -1 for none
    int NALB = 0;                 // above 0: the last slot is for particles that leave through the front face

    // Of the differential results; empty where the task wants none.
    Bins FE, FT, FR; // energies in MeV, angles in degrees, radii in cm

    ResponseTask response;

    int slots() const { return int(layers.size()) + (NALB > 0); }
    int albedoSlot() const { return int(layers.size()); }
    /// Thickness over which the results of a slot are averaged, cm; for the albedo 1.
    double thickness(int slot) const {
        return slot == albedoSlot() ? 1 : layers[std::size_t(slot)].to - layers[std::size_t(slot)].from;
    }
};
