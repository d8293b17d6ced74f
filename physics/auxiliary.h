// Routines around the transport that no step needs: a deflection, a sum over elements, a comparison of distributions.
#pragma once
#include "physics/transport.h"
#include <cstdint>
#include <optional>
#include <span>

/// Normally distributed deflection after x g/cm2 (above 0) of a substance with mean atomic number Z.
double KRP(double Z, double x, Random &random);

/// Photoabsorption coefficient of element slots `first` to `last` (from 1) at energy E by the closed formulas, cm2/g.
double photoabsorptionSum(const Constants &constants, double E, int first, int last);

/// Whether a histogram follows a curve: two samples of 20, one from each, are compared as Smirnov does.
class DistributionTest {
public:
    struct Result {
        double probability; // of samples that differ so much though they come from one distribution
        int bins;           // of the histogram that were kept
        int statistic;      // largest difference of the two sample counts
    };
    /// The curve is given at XA; the histogram has one edge more than values. Nothing for fewer than 5 or more than 50
    /// bins in the range that both cover.
    std::optional<Result> KRKS22(std::span<const double> XA, std::span<const double> YA, std::span<const double> XB,
                                 std::span<const double> YB);

private:
    double draw(); // of its own: a comparison must not disturb the streams of a run
    std::uint32_t state = 55690271;
};
