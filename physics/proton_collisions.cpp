#include "physics/proton_collisions.h"
#include "physics/particle.h"
#include <algorithm>
#include <cmath>

static constexpr double m = electronMass;

double largestTransfer(double E, double M) {
    double gamma = 1 + E / M;
    return (gamma * gamma - 1) * 2 * m / (1 + 2 * gamma * m / M + m / M * m / M);
}

KnockOn IONP(double E, double EB, Random &random, double M) {
    double W = E + M, p2 = E * (E + 2 * M), beta2 = p2 / (W * W), most = largestTransfer(E, M);
    if (EB > most) return {0, E, 1, 1};
    auto spin = [&](double T) { return 1 - beta2 * T / most + T * T / (2 * W * W); };
    double highest = std::max(spin(EB), spin(most)), T, r1, r2;
    do {
        random.RAND2(r1, r2);
        T = EB / (1 - r1 * (most - EB) / most); // as 1/T^2
    } while (r2 * highest > spin(T));
    double after = p2 - 2 * W * T + T * T; // the projectile's momentum squared
    double cosProjectile = (p2 - T * (W + m)) / std::sqrt(after * p2);
    double cosDelta = (W + m) * std::sqrt(T / (p2 * (2 * m + T)));
    return {T, E - T, std::min(cosDelta, 1.), std::min(cosProjectile, 1.)};
}
