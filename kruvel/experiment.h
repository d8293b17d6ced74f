// The area of a disc by throwing points: the share of the points in the enclosing square that fall into the disc
// tends to the ratio of the two areas.
#pragma once
#include <cstdint>
#include <random>
#include <vector>

/// A point on the lattice of 500 x 500 that covers the square of side 2R.
struct Point {
    int rx, ry;
    bool hit() const; // in the disc, its edge included
};

struct Experiment {
    explicit Experiment(int radius, std::uint64_t seed = std::random_device{}())
        : R(radius)
        , random(seed) {}

    std::vector<Point> FormCalc(int n);                                                // throws n points, at least one
    double coordinate(int lattice) const { return double(R) * (lattice - 250) / 250; } // x of rx, y of ry

    double area() const { return 4.0 * R * R * p(); }
    double error() const;                                           // standard error of the area; needs two points
    double relativeError() const { return 100 * error() / area(); } // %; needs a hit

    int R;
    std::int64_t TotalN = 0;   // points thrown
    std::int64_t HitN = 0;     // of them in the disc
    std::vector<Point> listed; // the first 30000 points

private:
    double p() const { return double(HitN) / double(TotalN); }
    std::mt19937_64 random;
};
