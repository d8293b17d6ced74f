#include "physics/multiple_scattering.h"
#include "physics/particle.h"
#include "tables/moliere_angles.h"
#include "tables/plural_scattering.h"
#include <algorithm>
#include <cmath>

namespace {

/// At most one collision, with a nucleus whose screening angle is the root of chi2 / Omega.
double single(double Omega, double chi2, Random &random) {
    if (std::exp(-Omega) > random.RANDD()) return 1;
    double r = random.RANDD();
    return std::cos(std::sqrt(chi2 / Omega * (1 / r - 1)));
}

/// A few collisions: the angle in units of the screening angle, from the tabulated chance of a larger one.
double plural(double Omega, double chi2, Random &random) {
    constexpr double numbers[] = {0.2, 0.4, 1, 2, 3, 4, 5, 6, 8, 10, 12, 14, 16, 18, 20};
    constexpr double angles[] = {0, 0.1, 0.2, 0.4, 0.6, 0.8, 1, 1.25, 1.5, 2, 2.5, 3, 4, 6, 8, 10, 15, 20, 25};
    int j = 0;
    while (j < 13 && Omega > numbers[j + 1]) ++j;
    double part = (Omega - numbers[j]) / (numbers[j + 1] - numbers[j]);
    auto larger = [&](int k) {
        if (k == 18) return 0.0;
        const double *value = tables::plural_scattering[k] + j;
        return value[0] + part * (value[1] - value[0]);
    };
    double any = larger(0), screening = std::sqrt(chi2 / Omega);
    for (;;) {
        double r = random.RANDD();
        if (r >= any) return 1;
        double above = any, here = larger(1);
        int k = 1;
        while (here > r) above = here, here = larger(++k);
        double theta = (angles[k - 1] + (above - r) / (above - here) * (angles[k] - angles[k - 1])) * screening;
        if (theta <= 1.5) return std::cos(theta);
    }
}

/// Many collisions: the angle in units of chi sqrt(B), from the tabulated quantiles for the expansion parameter B.
/// x is the logarithm of the number of collisions.
double moliere(double x, double chi2, Random &random) {
    double B = x > 2.61 ? 0.5815 + x * (1.391 - x * (0.031 - x * (0.00127 - x * 2e-5)))
                        : -6.323 + x * (13.45 - x * (8.136 - x * (2.421 - x * 0.2676)));
    B = std::clamp(B, 2.01, 19.99);
    int row = int(B) - 2;
    double part = B - int(B), r = 100 * random.RANDD();
    int k = int(r);
    auto quantile = [&](int i) {
        const double *value = tables::moliere_angles[i] + k;
        return value[0] + (r - k) * (value[1] - value[0]);
    };
    return (quantile(row) + part * (quantile(row + 1) - quantile(row))) * std::sqrt(chi2 * B);
}

} // namespace

double MULTSCAT(const ChargedTable &table, ChargedPoint at, double E, double S, double beta2, Random &random) {
    double share = S / at(&ChargedRow::longest), Omega = at(&ChargedRow::collisions) * share;
    double p2 = E * (E + 2 * electronMass), chi = 0.6 * electronMass * electronMass * table.ZA * S / (beta2 * p2);
    if (Omega > 18) {
        if (share > 0.5 && E > table.EMIGS && E < table.EMAGS) {
            double cosine = 1 - table.angles.sample(E, random);
            if (cosine > 0) cosine *= at.row->goudsmit;
            if (cosine >= 1) return 1;
            // A shorter step turns by its share of the angle.
            return share < 0.99 && cosine <= 0.9999 ? std::cos(share * std::acos(cosine)) : cosine;
        }
        double chi2 = chi * (table.Z + at(&ChargedRow::screening)), x = std::log(Omega / 1.167);
        double theta;
        do theta = moliere(x, chi2, random);
        while (theta > 0 && !(std::pow(random.RANDD(), 2) * theta <= std::sin(theta)));
        return std::clamp(std::cos(theta) * at.row->moliere, -1., 1.);
    }
    double chi2 = chi * (table.Z + 1);
    if (Omega < 0.2) return single(Omega, chi2, random);
    return std::min(plural(Omega, chi2, random) * at.row->plural, 1.);
}

double ANGMP(const ChargedTable &table, double E, double S, Random &random) {
    double W = E + protonMass, p2 = E * (E + 2 * protonMass), beta2 = p2 / (W * W);
    double Omega = table.K4 * S / (1.78e-4 * table.Z * table.Z + beta2);
    double chi2 = 0.157 * S * table.ZA * (table.Z + 1) / (beta2 * p2);
    if (Omega > 20) return std::cos(moliere(std::log(Omega), chi2, random));
    return Omega < 0.2 ? single(Omega, chi2, random) : plural(Omega, chi2, random);
}
