// What the user sees of the doses: the panel beside their pictures and the text of shown results say the same.
#pragma once
#include "labs/phantom/results/dose_layer.h"
#include "labs/phantom/results/doses.h"
#include <optional>

/// The layer of a region that is shown, from 0; none where they only touch.
std::optional<std::size_t> shownLayerOf(const Regions &regions, const Region &region, const DoseLayer &layer);

struct ShownDoses {
    const PhantomTask &task;
    const PhantomDoses &doses;
    const DoseLayer &layer;

    const PhantomDoses::Highest &highest() const { // of the layer
        return (layer.YX() ? doses.EMAX_XY : doses.EMAX_YZ)[std::size_t(layer.layer) - 1];
    }
    /// A layer with less than a thousandth of the largest dose shows nothing.
    bool hasData() const { return highest().dose.value > 0.001 * doses.DMAX_DET.dose.value; }
    bool timed() const { return task.NFOCDOSE > 0 && task.beam.NBD > 0; } // there may be a time of irradiation
    /// Share of a direction in the focal dose.
    double share(std::size_t k) const {
        return k < doses.DFOC_U.size() && doses.D_FD.value > 0 ? doses.DFOC_U[k].value / doses.D_FD.value : 0;
    }
};
