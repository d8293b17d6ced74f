#include "shell/numerics/bessel.h"
#include <cmath>

namespace {

/// a[0] + a[1] t + a[2] t^2 ...
template <int N> double polynomial(double t, const double (&a)[N]) {
    double sum = 0;
    for (int i = N; i-- > 0;) sum = sum * t + a[i];
    return sum;
}

} // namespace

double DBESS_I0(double x) {
    double size = std::abs(x), t = size / 3.75;
    if (size < 3.75) return polynomial(t * t, {1, 3.5156229, 3.0899424, 1.2067492, 0.2659732, 0.0360768, 0.0045813});
    return std::exp(size) / std::sqrt(size) *
           polynomial(1 / t, {0.39894228, 0.01328592, 0.00225319, -0.00157565, 0.00916281, -0.02057706, 0.02635537,
                              -0.01647633, 0.00392377});
}

double DBESS_I1(double x) {
    double size = std::abs(x), t = size / 3.75;
    if (size < 3.75)
        return x * polynomial(t * t, {0.5, 0.87890594, 0.51498869, 0.15084934, 0.02658733, 0.00301532, 0.00032411});
    return std::copysign(std::exp(size) / std::sqrt(size), x) *
           polynomial(1 / t, {0.39894228, -0.03988024, -0.00362018, 0.00163801, -0.01031555, 0.02282967, -0.02895312,
                              0.01787654, -0.00420059});
}

double DBESS_K0(double x) {
    if (x <= 2)
        return -std::log(x / 2) * DBESS_I0(x) + polynomial(x * x / 4, {-0.57721566, 0.42278420, 0.23069756, 0.03488590,
                                                                       0.00262698, 0.00010750, 0.00000740});
    return std::exp(-x) / std::sqrt(x) *
           polynomial(2 / x, {1.25331414, -0.07832358, 0.02189568, -0.01062446, 0.00587872, -0.00251540, 0.00053208});
}

double DBESS_K1(double x) {
    if (x <= 2)
        return std::log(x / 2) * DBESS_I1(x) +
               polynomial(x * x / 4, {1, 0.15443144, -0.67278579, -0.18156897, -0.01919402, -0.00110404, -0.00004686}) /
                   x;
    return std::exp(-x) / std::sqrt(x) *
           polynomial(2 / x, {1.25331414, 0.23498619, -0.03655620, 0.01504268, -0.00780353, 0.00325614, -0.00068245});
}
