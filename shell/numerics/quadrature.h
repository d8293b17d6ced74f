// Gauss-Legendre quadrature with five nodes.
#pragma once
#include "platform/files/records.h"
#include "platform/files/stop.h"
#include <cmath>

struct GaussNode {
    double node, weight;
};

/// The rule on [0, 1].
inline constexpr GaussNode gaussRule[5] = {{0.0469100771, 0.1184634426},
                                           {0.230765345, 0.2393143352},
                                           {0.5, 0.2844444445},
                                           {0.7692346551, 0.2393143352},
                                           {0.953089923, 0.1184634426}};

/// How the integration range is divided: equal widths, or equal ratios of the ends (both above 0).
enum class Subdivision { equal, geometric };

/// Integral of f from a to b. The subintervals are halved until the sum changes by at most the share eps. Throws
/// LabStop when the sum is not a number or does not settle in a million subintervals.
template <class F> double DGAUSS(double a, double b, F f, double eps, Subdivision by = Subdivision::equal) {
    double step = by == Subdivision::geometric ? b / a : b - a, before = 0;
    for (long parts = 1; parts <= 1 << 20; parts *= 2) {
        double sum = 0, left = a;
        for (long i = 0; i < parts; ++i) {
            double right = by == Subdivision::geometric ? left * step : left + step;
            for (auto [node, weight] : gaussRule) sum += (right - left) * weight * f(left + node * (right - left));
            left = right;
        }
        if (std::abs(before - sum) <= eps * std::abs(before)) return sum;
        before = sum;
        if (!std::isfinite(sum)) break;
        step = by == Subdivision::geometric ? std::sqrt(step) : step / 2;
    }
    throw LabStop(formatted("('Интеграл не сходится: от ',1P,E11.4,' до ',E11.4,', сумма ',E11.4)", a, b, before));
}

/// The same for callers in single precision.
template <class F> float GAUSS(float a, float b, F f, float eps, Subdivision by = Subdivision::equal) {
    return float(DGAUSS(a, b, f, eps, by));
}
