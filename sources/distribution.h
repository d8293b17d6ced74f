#pragma once
#include "shell/numerics/random.h"
#include <vector>

/// A tabulated probability distribution: a histogram (one value less than bounds: the height of each interval) or a
/// function (a value at each point, straight between them). The values may have any scale. The cumulative table is
/// made once; drawing costs one random number and a bisection. Bounds ascend, or descend as cosines of angles do.
class Distribution {
public:
    Distribution() = default;
    Distribution(std::vector<double> bounds, std::vector<double> values);

    std::vector<double> x;       // bounds or points
    std::vector<double> density; // the values, normalised
    std::vector<double> F;       // share of the distribution before each bound, 0 to 1
    double area = 0;             // of the values as given

    bool drawable() const; // no value is below 0, and one is above
    double width() const { return x.back() - x.front(); }
    double mean() const;
    double at(double share) const; // the value before which this share of the distribution lies
    double draw(Random &random) const { return at(random.RANDD()); }
    double densityAt(double value) const;

private:
    bool isFunction() const { return density.size() == x.size(); }
    double height(std::size_t i) const; // mean density of interval i
};
