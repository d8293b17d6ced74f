#include "constants/elastic.h"
#include "constants/grid.h"
#include "shell/numerics/interpolation.h"
#include "shell/numerics/quadrature.h"
#include "tables/elastic_cosines.h"
#include "tables/elastic_electron.h"
#include "tables/mott_ratio.h"
#include "tables/screening_factor.h"
#include <algorithm>
#include <cmath>
#include <numbers>

static double momentumSquared(double T) { return T * (T + 2 * electronMass); }

/// Squared ratio of the nucleus' pull to the electron's speed, with Moliere's correction for high energies.
static double bornParameter(double T, double Z) {
    double tau = T / electronMass, a = Z / 137;
    return a * a / betaSquared(tau) * std::sqrt(tau / (tau + 1));
}

double screening(double T, double Z) {
    return 1.7e-5 * electronMass * electronMass / momentumSquared(T) * std::pow(Z, 2 / 3.) *
           (1.13 + 3.76 * bornParameter(T, Z));
}

double scatteringStrength(double T, double Z) {
    double a = Z / 137, ratio2 = a * a / betaSquared(T / electronMass);
    double inelastic = 3.696 + 0.5836 * std::log(Z) - std::log(0.16 * (1 + 3.33 * ratio2) / std::pow(Z, 2 / 3.));
    return lookUp(tables::screening_factor, Z, std::clamp(T, 0.05, 50.0)) +
           inelastic / ((Z + 1) * std::log(4 * screening(T, Z)));
}

double elasticCollisions(double T, double ZA, double Z) {
    double beta2 = betaSquared(T / electronMass);
    return scatteringStrength(T, Z) * 7821.61911 * ZA * (Z + 1) / std::pow(Z, 2 / 3.) /
           (beta2 * (1 + 3.34 * bornParameter(T, Z)));
}

/// Rutherford's cross-section per gram of an element is this factor times 1 / (1 - cos + 2 eta)^2 over the cosine.
static double rutherford(double T, const Absorber::Atom &a) {
    return 0.3 * a.Z * (a.Z + 1) * a.share / a.A * electronMass * electronMass /
           (momentumSquared(T) * betaSquared(T / electronMass));
}

std::array<double, 10> mottRatio(Lepton kind, double Z, double T) {
    constexpr int elements = 8, energies = 10, axis = 2;
    auto rows = tables::mott_ratio + 1 + (kind == Lepton::positron ? elements * energies : 0);
    int z = 0, e = 0;
    while (z + 2 < elements && Z > rows[(z + 1) * energies][0]) ++z;
    while (e + 2 < energies && T > rows[e + 1][1]) ++e;
    auto low = rows + z * energies + e, high = low + energies;
    double p = (Z - low[0][0]) / (high[0][0] - low[0][0]);
    double q = std::clamp((T - low[0][1]) / (low[1][1] - low[0][1]), 0.0, 1.0);
    std::array<double, 10> ratio;
    for (int i = 0; i < 10; ++i) {
        double left = low[0][axis + i] + q * (low[1][axis + i] - low[0][axis + i]);
        double right = high[0][axis + i] + q * (high[1][axis + i] - high[0][axis + i]);
        ratio[i] = left + p * (right - left);
    }
    return ratio;
}

/// Cosines of the angles of mottRatio, ascending.
static const std::array<double, 10> mottCosines = [] {
    std::array<double, 10> cosines;
    for (int i = 0; i < 10; ++i) cosines[9 - i] = std::cos(tables::mott_ratio[0][2 + i] * std::numbers::pi / 180);
    return cosines;
}();

double SELAST(double T, const Absorber &absorber, Lepton kind) {
    double sum = 0;
    for (auto &a : absorber.atoms) {
        if (kind == Lepton::electron && T <= 1000) {
            auto barn = LINTX(T, tables::elastic_electron[0], tables::elastic_electron[a.number()]);
            sum += a.share * 0.6022 / a.A * *barn;
            continue;
        }
        double x = 1 + 2 * screening(T, a.Z);
        auto ratio = mottRatio(kind, a.Z, T);
        std::ranges::reverse(ratio);
        auto scattered = [&](double cosine) {
            return *LINTX(cosine, mottCosines, ratio) / ((x - cosine) * (x - cosine));
        };
        double integral = 0;
        auto &bounds = tables::elastic_cosines;
        for (std::size_t i = 0; i + 1 < std::size(bounds); ++i)
            integral += DGAUSS(bounds[i][0], bounds[i + 1][0], scattered, 0.01);
        sum += rutherford(T, a) * integral;
    }
    return sum;
}

/// Exact at 0, 30, 60, 120, 180 degrees (Newton's divided differences: the five s differ, so there is always one
/// solution).
std::array<double, 5> mottExpansion(Lepton kind, double Z, double T, double eta) {
    constexpr int angles[5] = {0, 2, 4, 7, 9};
    auto ratio = mottRatio(kind, Z, T);
    std::array<double, 5> s, f, c{};
    for (int i = 0; i < 5; ++i) {
        s[i] = std::sqrt(1 - mottCosines[9 - angles[i]] + 2 * eta);
        f[i] = (ratio[angles[i]] - 1) / s[i];
    }
    for (int order = 1; order < 5; ++order)
        for (int i = 4; i >= order; --i) f[i] = (f[i] - f[i - 1]) / (s[i] - s[i - order]);
    for (int i = 4; i >= 0; --i) { // c(s) = c(s) (s - s[i]) + f[i]
        for (int k = 4; k > 0; --k) c[k] = c[k - 1] - s[i] * c[k];
        c[0] = f[i] - s[i] * c[0];
    }
    return c;
}

void GL(double T, const Absorber &absorber, Lepton kind, std::span<double> moments) {
    std::ranges::fill(moments, 0);
    for (auto &a : absorber.atoms) {
        double eta = screening(T, a.Z), x = 1 + 2 * eta;
        double weight = rutherford(T, a) * scatteringStrength(T, a.Z);
        auto c = mottExpansion(kind, a.Z, T, eta);

        // With t = cos, the integral of (1 - P_l(t)) (x - t)^n over t from -1 to 1 is
        //   n = -2:    A(l), A(l + 1) = A(l - 1) + 2 (2l + 1) Q_l(x), Q_l Legendre's function of the second kind
        //   n = -1:    2 (Q_0 - Q_l)                          n = 0:  2
        //   n = -3/2:  4 sqrt(2) r^(3/2) (1 - r^l) / (1 - r^2)  with r = x - sqrt(x^2 - 1)
        //   n = -1/2:  2 sqrt(2r) (1 - r^l / (2l + 1))        n = 1/2: by the recurrence of P_l from n = -1/2
        double r = x - 2 * std::sqrt(eta * (1 + eta)), root = std::sqrt(2 * r);
        double Q0 = 0.5 * std::log(1 + 1 / eta), before = Q0, Q = x * Q0 - 1;
        double A0 = 0, A1 = 2 * Q0 - 1 / (1 + eta);
        double r0 = 1, r1 = r; // r^(l - 1), r^l
        auto half = [&](double power, double l) { return 2 * root * (1 - power / (2 * l + 1)); };
        double half1 = half(r, 1);
        for (std::size_t i = 0; i < moments.size(); ++i) {
            double l = double(i + 1), r2 = r1 * r;
            double threeHalves = 4 * r * root * (1 - r1) / (1 - r * r), here = half(r1, l);
            double up = x * here + half1 - ((l + 1) * half(r2, l + 1) + (i ? l * half(r0, l - 1) : 0)) / (2 * l + 1);
            moments[i] += weight * (A1 + c[0] * threeHalves + c[1] * 2 * (Q0 - Q) + c[2] * here + c[3] * 2 + c[4] * up);

            double A2 = A0 + 2 * (2 * l + 1) * Q;
            A0 = A1, A1 = A2;
            // Q_l falls steadily. Where rounding errors make it rise again it is below 1e-7 of Q_0: the end is reached.
            double next = ((2 * l + 1) * x * Q - l * before) / (l + 1);
            before = Q, Q = next > 0 && next < Q ? next : 0;
            r0 = r1, r1 = r2;
        }
    }
}
