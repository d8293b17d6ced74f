#include "sources/distribution.h"
#include "shell/numerics/interpolation.h"
#include <algorithm>
#include <cmath>

Distribution::Distribution(std::vector<double> bounds, std::vector<double> values)
    : x(std::move(bounds))
    , density(std::move(values))
    , F(x.size()) {
    for (std::size_t i = 0; i + 1 < x.size(); ++i) F[i + 1] = F[i] + std::fabs(x[i + 1] - x[i]) * height(i);
    area = F.empty() ? 0 : F.back();
    if (!(area > 0)) return;
    for (double &share : F) share /= area;
    for (double &value : density) value /= area;
}

double Distribution::height(std::size_t i) const {
    return isFunction() ? (density[i] + density[i + 1]) / 2 : density[i];
}

bool Distribution::drawable() const { return area > 0 && *std::min_element(density.begin(), density.end()) >= 0; }

double Distribution::mean() const {
    double sum = 0;
    for (std::size_t i = 0; i + 1 < x.size(); ++i) {
        double part = 0.5, a = density[i];
        if (double b = isFunction() ? density[i + 1] : a; a + b > 0) part = (a + 2 * b) / (3 * (a + b));
        sum += (F[i + 1] - F[i]) * (x[i] + (x[i + 1] - x[i]) * part);
    }
    return sum;
}

double Distribution::at(double share) const {
    auto after = std::upper_bound(F.begin() + 1, F.end() - 1, share); // an interval of no share is never met
    auto i = std::size_t(after - F.begin()) - 1;
    double part = F[i + 1] > F[i] ? (share - F[i]) / (F[i + 1] - F[i]) : 0;
    if (isFunction()) { // the density runs straight from a to b
        double a = density[i], b = density[i + 1], root = a + std::sqrt(std::max(0., a * a + part * (b * b - a * a)));
        part = root > 0 ? part * (a + b) / root : 0;
    }
    return x[i] + (x[i + 1] - x[i]) * part;
}

double Distribution::densityAt(double value) const {
    if (isFunction()) return LINTX(value, x, density).value_or(0);
    auto i = INDECS(value, x);
    return i ? density[*i] : 0;
}
