#include "constants/collision_loss.h"
#include <cmath>

double DENS(double tau, const Absorber::DensityEffect &d) {
    double X = 0.217 * std::log(tau * (tau + 2)); // log10(beta gamma)
    if (X <= d.X0) return 0;
    double delta = 4.606 * X + d.C;
    if (X <= d.X1) delta += (std::abs(d.C) - 4.606 * d.X0) * std::pow((d.X1 - X) / (d.X1 - d.X0), 3);
    return delta;
}

std::array<CollisionLoss, 2> CIONB(double T, double EB, const Absorber &absorber) {
    double tau = T / electronMass, beta2 = betaSquared(tau), y = tau + 2, g2 = (tau + 1) * (tau + 1);
    double c = tau * tau / g2, part = EB / T;
    double electron = 1 / g2 + c / 8 - (2 * tau + 1) * 0.693 / g2;
    double positron = 1.386 - beta2 / 12 * (23 + 14 / y + 10 / (y * y) + 4 / (y * y * y));

    std::array<CollisionLoss, 2> loss{};
    for (auto &a : absorber.atoms) {
        double L = std::log(T / a.I * (T / a.I) * y / 2), weight = a.share * 0.153 * (a.Z / a.A) / beta2;
        loss[0].total += weight * (L + electron);
        loss[1].total += weight * (L + positron);
    }
    double density = 0.153 * absorber.ZA * DENS(tau, absorber.density) / beta2;
    for (auto &l : loss) l.total -= density;

    double rest = 1 - part, part2 = part * part;
    if (part < 0.5)
        loss[0].hard = absorber.ZA * 0.153 / beta2 *
                       (2 - 1 / rest - std::log(2 * part) + (c - 2) * std::log(2 * rest) + 0.5 * c * (0.25 - part2));
    if (part < 1)
        loss[1].hard = 0.3 * T * absorber.ZA / y *
                       (((1.5 + tau + 0.25 * tau * tau) * (1 - part2) +
                         ((1 - part2 * part2) / 4 - (1 - part2 * part) / 3) * tau * tau) /
                            (y * y) -
                        (rest + std::log(part)) * y / tau - std::log(part) / (tau * tau) + 0.25 * (1 - part2) -
                        (rest * (4 * tau + 3) / tau + tau / 3 * rest * rest * rest - 2 * (1 - part2)) / y);
    return loss;
}

double mollerCrossSection(double T, double EB) {
    double tau = T / electronMass, part = EB / T, g2 = (tau + 1) * (tau + 1);
    if (part >= 0.5) return 0;
    return 0.153 / (T * betaSquared(tau)) *
           (1 / part - 1 / (1 - part) + tau * tau / g2 * (0.5 - part) - (2 * tau + 1) / g2 * std::log(1 / part - 1));
}

double bhabhaCrossSection(double T, double EB) {
    double tau = T / electronMass, part = EB / T, y = tau + 2, rest = 1 - part;
    if (part > 1) return 0;
    double part2 = part * part, lnPart = std::log(part);
    return 0.3 / y *
           ((tau + 1) / tau * ((tau + 1) / tau) * rest / part + y * lnPart / tau + 0.5 * rest +
            ((2 + y * y) * rest / 2 - tau * tau * ((1 - part2) / 2 - (1 - part2 * part) / 3)) / (y * y) +
            ((tau + 1) * (tau + 3) * lnPart / tau + 2 * y * rest - tau * (1 - part2) / 2) / y);
}

double annihilationCrossSection(double T) { // Heitler, into two photons
    double gamma = T / electronMass + 1, root = std::sqrt(gamma * gamma - 1);
    return 0.15 / (gamma + 1) *
           ((gamma * gamma + 4 * gamma + 1) / (gamma * gamma - 1) * std::log(gamma + root) - (gamma + 3) / root);
}

static double largestTransfer(const HeavyParticle &p, double tau) {
    return p.mass * tau * (tau + 2) / (p.electronRatio + tau);
}

double deltaCrossSection(const HeavyParticle &p, double T, double EB) {
    double tau = T / p.mass, beta2 = betaSquared(tau), top = largestTransfer(p, tau), E = T + p.mass;
    if (EB >= top) return 0;
    return 0.153 / beta2 * ((top - EB) / (EB * top) + 0.5 * (top - EB) / (E * E) - beta2 * std::log(top / EB) / top);
}

double deltaLoss(const HeavyParticle &p, double T, double EB) {
    double tau = T / p.mass, beta2 = betaSquared(tau), top = largestTransfer(p, tau), E = T + p.mass;
    if (EB >= top) return 0;
    return p.lossFactor / beta2 * (std::log(top / EB) - beta2 * (top - EB) / top + (top * top - EB * EB) / (4 * E * E));
}

CollisionLoss CIONBMU(double T, double EB, const Absorber &absorber) {
    double tau = T / muonMass, beta2 = betaSquared(tau), gamma = tau + 1, E = T + muonMass;
    double top = largestTransfer(muons, tau), q = 2 * electronMass * beta2 * gamma * gamma * top;
    // The shell correction is a series in 1 / (beta gamma)^2 that holds from beta gamma = 0.13 on.
    double s = 1 / std::pow(std::max(0.13, std::sqrt(beta2) * gamma), 2);
    double shell2 = ((-3.8e-4 * s + 0.0304) * s + 0.42237) * s * 1e6;
    double shell3 = ((0.00158 * s - 0.1668) * s + 3.858) * s * 1e9;

    CollisionLoss loss{0, absorber.ZA * deltaLoss(muons, T, EB)};
    for (auto &a : absorber.atoms) {
        double shell = T < 1000 ? a.I * a.I * (shell2 + shell3 * a.I) : 0;
        loss.total += a.share * 0.153537 * (a.Z / a.A) / beta2 *
                      (std::log(q / (a.I * a.I)) - 2 * beta2 + top * top / (4 * E * E) - 2 * shell / a.Z);
    }
    if (T > 70) loss.total -= 0.153537 * absorber.ZA * DENS(tau, absorber.density) / beta2;
    return loss;
}
