#pragma once

/// A result per source particle with its standard error.
struct Estimate {
    double value = 0, error = 0;

    Estimate operator*(double factor) const { return {value * factor, error * factor}; }
    Estimate operator/(double divisor) const { return {value / divisor, error / divisor}; }
};

/// How particles count in an albedo or a buildup factor.
enum Quantity { byNumber, byEnergy, byDose };
