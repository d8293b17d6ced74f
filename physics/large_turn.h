// One elastic collision that turns an electron or positron far: Rutherford's law times Mott's ratio. The distributions
// of many collisions end in it, for a large turn is the work of one.
#pragma once
#include "constants/absorber.h"
#include "shell/numerics/random.h"
#include <array>
#include <cmath>

class LargeTurn {
public:
    LargeTurn() = default;
    LargeTurn(const Absorber &absorber, Lepton kind, double E);

    /// Mott's cross-section over Rutherford's at this 1 - cos theta, and its highest value.
    double ratio(double turn) const {
        const double s = std::sqrt(turn);
        return 1 + s * (c[0] + s * (c[1] + s * (c[2] + s * (c[3] + s * c[4]))));
    }
    double highest() const { return top; }

    /// The collisions that turn by more than `least`: their number and the sum of their turns, where Rutherford's law
    /// alone is 1 / (1 - cos theta)^2.
    struct Beyond {
        double number, turned;
    };
    Beyond beyond(double least) const;
    /// Samples one of them.
    double operator()(double least, Random &random) const;

private:
    std::array<double, 5> c{};
    double top = 1;
};
