// Buildup factors: how much more radiation comes through than the part that was never scattered.
#pragma once
#include "labs/bf/task.h"
#include "scoring/estimate.h"
#include <span>

/// Photons, their energy (MeV), and the energy that they leave in a centimetre of air (MeV): each per source photon,
/// through a plane, and over the cosine to it.
using BfQuantities = std::array<Estimate, 3>;

struct BfResult {
    BfDepth depth{};
    BfQuantities unscattered{}; // with their deviations
    BfQuantities scattered{};
    BfQuantities B{}; // Bn Be Bd, each (unscattered + scattered) / unscattered; 0 without unscattered radiation

    void update(const BfQuantities &scattered);
    /// Relative error of a factor in %; 100 when it isn't known better.
    double error(Quantity quantity) const;
};

/// What a photon adds to the three quantities where it crosses a plane with this cosine.
std::array<double, 3> crossing(double E, double Q, double cosine, double TAIR);
/// Thickness of the air layer that is calculated, g/cm2: thinner for slow photons, which must not end in it.
inline double airLayer(double E0) { return E0 < 0.1 ? 0.000129 : 0.00129; }

/// How many of the three factors have reached the accuracy at all these depths. Deep ones need many histories before
/// their error can be trusted.
int convergedFactors(const BfTask &task, std::span<const BfResult> results, std::int64_t NIST);
