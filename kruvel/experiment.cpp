#include "kruvel/experiment.h"
#include <algorithm>
#include <cmath>

bool Point::hit() const {
    const int x = rx - 250, y = ry - 250;
    return x * x + y * y <= 250 * 250;
}

std::vector<Point> Experiment::FormCalc(int n) {
    std::uniform_int_distribution lattice(0, 499);
    std::vector<Point> thrown(std::size_t(std::max(n, 1)));
    for (Point &point : thrown) {
        point.rx = lattice(random);
        point.ry = lattice(random);
        HitN += point.hit();
        if (listed.size() < 30000) listed.push_back(point);
    }
    TotalN += std::int64_t(thrown.size());
    return thrown;
}

double Experiment::error() const { return 4.0 * R * R * std::sqrt(p() * (1 - p()) / double(TotalN - 1)); }
