// uses: physics
#include "physics/bremsstrahlung.h"
#include "physics/electron_collisions.h"
#include "physics/particle.h"
#include "physics/proton_collisions.h"
#include "shell/numerics/quadrature.h"
#include <gtest/gtest.h>
#include <functional>

namespace {

constexpr double m = electronMass;
constexpr int samples = 200000;

/// Compares sampled values with a density between two limits, in ten bins of equal logarithmic width.
void expectSpectrum(double low, double high, std::function<double(double)> density, std::function<double()> sample) {
    constexpr int bins = 10;
    double counts[bins] = {}, total = DGAUSS(low, high, density, 1e-6, Subdivision::geometric);
    for (int i = 0; i < samples; ++i) {
        double value = sample();
        ASSERT_TRUE(value >= low * (1 - 1e-12) && value <= high * (1 + 1e-12)) << value;
        counts[std::min(bins - 1, int(bins * std::log(value / low) / std::log(high / low)))]++;
    }
    for (int i = 0; i < bins; ++i) {
        double from = low * std::pow(high / low, double(i) / bins), to = low * std::pow(high / low, (i + 1.0) / bins);
        double expected = samples * DGAUSS(from, to, density, 1e-6) / total;
        EXPECT_NEAR(counts[i], expected, 4.5 * std::sqrt(expected) + 1) << "from " << from << " to " << to;
    }
}

double momentum(double T, double mass) { return std::sqrt(T * (T + 2 * mass)); }

/// Momentum along and across the first direction; across, the two products balance.
void expectMomentum(double before, double p1, double cosine1, double p2, double cosine2) {
    EXPECT_NEAR(p1 * cosine1 + p2 * cosine2, before, 1e-9 * before);
    EXPECT_NEAR(p1 * std::sqrt(1 - cosine1 * cosine1), p2 * std::sqrt(1 - cosine2 * cosine2), 1e-9 * before);
}

} // namespace

TEST(ElectronCollisions, DeltaElectronsOfElectronsFollowMoller) {
    Random random;
    for (double T : {0.05, 1., 20.}) {
        double EB = 0.01, W = T + m;
        expectSpectrum(
            EB, T / 2,
            [&](double d) {
                double other = T - d;
                return 1 / (d * d) + 1 / (other * other) + 1 / (W * W) - m * (2 * T + m) / (W * W * d * other);
            },
            [&] { return MION(T, EB, random).delta; });
    }
}

TEST(ElectronCollisions, DeltaElectronsOfPositronsFollowBhabha) {
    Random random;
    for (double T : {0.05, 1., 20.}) {
        double EB = 0.01, gamma = T / m + 1, beta2 = 1 - 1 / (gamma * gamma), y = 1 / (gamma + 1), p = 1 - 2 * y;
        expectSpectrum(
            EB, T,
            [&](double d) {
                double e = d / T;
                return (1 / beta2 - (2 - y * y) * e + p * (3 + y * y) * e * e - (p * p + p * p * p) * e * e * e +
                        p * p * p * e * e * e * e) /
                       (d * d);
            },
            [&] { return BHABHA(T, EB, random).delta; });
    }
}

TEST(ElectronCollisions, AnnihilationInFlightFollowsHeitler) {
    Random random;
    for (double T : {0.02, 1., 20.}) {
        double gamma = T / m + 1, available = T + 2 * m, p = std::sqrt(gamma * gamma - 1);
        auto one = [&](double e) {
            return -(gamma + 1) * (gamma + 1) + (gamma * gamma + 4 * gamma + 1) / e - 1 / (e * e);
        };
        expectSpectrum(
            available / (gamma + 1 + p), available / 2,
            [&](double k) { return one(k / available) + one(1 - k / available); },
            [&] { return ANNIH(T, random).soft; });
    }
}

TEST(ElectronCollisions, EnergyAndMomentumBalance) {
    Random random;
    for (double T : {0.03, 0.5, 5., 50., 1000.})
        for (int i = 0; i < 100; ++i) {
            double before = momentum(T, m);
            for (KnockOn hit : {MION(T, 0.01, random), BHABHA(T, 0.01, random)}) {
                EXPECT_DOUBLE_EQ(hit.delta + hit.rest, T);
                expectMomentum(before, momentum(hit.delta, m), hit.cosDelta, momentum(hit.rest, m), hit.cosProjectile);
            }
            PhotonPair pair = ANNIH(T, random);
            EXPECT_LE(pair.soft, pair.hard);
            EXPECT_DOUBLE_EQ(pair.soft + pair.hard, T + 2 * m);
            expectMomentum(before, pair.soft, pair.cosSoft, pair.hard, pair.cosHard);
        }
}

TEST(Bremsstrahlung, PhotonsStayBetweenThresholdAndParticleEnergy) {
    Random random;
    for (double Z : {1., 7.2, 29., 82., 92.})
        for (double T : {0.0101, 0.0249, 0.025, 1., 30., 30.1, 400., 900.}) {
            Radiator target(Z);
            for (int i = 0; i < 300; ++i) {
                auto [k, CK] = target.MRD(T, 0.01, random);
                ASSERT_TRUE(k >= 0.01 * (1 - 1e-12) && k <= T * (1 + 1e-12)) << Z << " " << T << " " << k;
                ASSERT_TRUE(CK >= -1 && CK <= 1);
            }
        }
}

TEST(ProtonCollisions, DeltaElectronsFollowTheCrossSectionAndBalance) {
    EXPECT_NEAR(largestTransfer(100), 0.2292, 0.0001);
    Random random;
    for (double E : {30., 100., 900.}) {
        double EB = 0.02, W = E + protonMass, beta2 = 1 - protonMass / W * protonMass / W, most = largestTransfer(E);
        expectSpectrum(
            EB, most, [&](double T) { return (1 - beta2 * T / most + T * T / (2 * W * W)) / (T * T); },
            [&] { return IONP(E, EB, random).delta; });
        for (int i = 0; i < 100; ++i) {
            KnockOn hit = IONP(E, EB, random);
            EXPECT_DOUBLE_EQ(hit.delta + hit.rest, E);
            expectMomentum(momentum(E, protonMass), momentum(hit.delta, m), hit.cosDelta,
                           momentum(hit.rest, protonMass), hit.cosProjectile);
        }
    }
    EXPECT_EQ(IONP(5, 0.02, random).delta, 0); // out of reach
}
