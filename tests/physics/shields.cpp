// uses: lab_protect
// The shield calculators: known beams, published layers, and thicknesses that keep their promise.
#include "labs/protect/accelerator.h"
#include "labs/protect/beams.h"
#include "labs/protect/g.h"
#include "platform/files/log.h"
#include "tables/attenuation.h"
#include "tables/brems_thicknesses.h"
#include "tables/standard_tubes.h"
#include "tables/xray_thicknesses.h"
#include <cmath>
#include <gtest/gtest.h>

static const NomogramRules tube{.C = 10, .leastKmax = 1000, .asymptotic = 1000}, scattered{.C = 6}, beam{.C = 10};

TEST(Shields, SourceCylinder) {
    const struct {
        SourceCylinder source;
        double G; // by quadrature
    } cases[] = {{{2, 3, 0, 0}, 0.32076}, {{2, 3, 1, 0}, 0.16080}, {{2, 3, 1, 2}, 0.018162}, {{1, 2, 0.5, 1}, 0.09601}};
    Random random;
    for (auto &c : cases) {
        IntegralG integral(c.source);
        integral.add(random, 40000);
        EXPECT_NEAR(integral.G, c.G, 0.03 * c.G);
        EXPECT_NEAR(integral.G, c.G, 5 * integral.error);
    }
}

TEST(Shields, KnownBeams) {
    EXPECT_NEAR(airDoseRate(tubeSpectrum(2, false)), 8.604e5, 1e3);
    for (int NB : {1, 2, 3}) {
        const BeamNomogram n = beamNomogram(tubeSpectrum(2, false), NB, tables::xray_thicknesses, tube);
        EXPECT_NEAR(n.behind[0].meanEnergy, 0.0442, 1e-4);
        EXPECT_NEAR(n.nomogram.Kmin, 1.1378e-5, 1e-8);
    }
    const std::pair<int, double> Kmin[] = {{1, 6.495e-7}, {12, 2.140e-8}, {23, 4.062e-10}};
    for (auto [accelerator, K] : Kmin)
        EXPECT_NEAR(6 / behindShield(scatteredBremsstrahlung(accelerator), 1, 0).dose, K, 1e-3 * K);
}

TEST(Shields, PublishedTenthValueLayers) {
    auto lead = [](int NSP) {
        return beamNomogram(tubeSpectrum(NSP, false), 1, tables::xray_thicknesses, tube).nomogram.asymptotic().value();
    };
    EXPECT_NEAR(lead(2), 0.93, 0.2 * 0.93); // 100 kV
    EXPECT_NEAR(lead(7), 2.9, 0.2 * 2.9);   // 250 kV
    Log log;
    const StandardAccelerator accelerator("install/PROTECT", log);
    const std::pair<int, double> at10MeV[] = {{1, 57}, {3, 370}};
    for (auto [NB, layer] : at10MeV)
        EXPECT_NEAR(accelerator.nomogram("install/PROTECT", NB, 10, forward, 0, beam).asymptotic().value(), layer,
                    0.2 * layer);
}

/// Less dose behind it never means a thinner shield, and what comes through is what was asked for.
static void expectPromiseKept(const Nomogram &n, const std::function<double(double)> &K) {
    for (double R0 : {0.5, 3.0})
        for (bool grows : {false, true}) {
            double before = 0;
            for (double DMD = 1e4; DMD > 0.01; DMD /= 2) {
                const ShieldTask task{.Tp = 2, .R0 = R0, .DMD = DMD, .grows = grows};
                const std::vector<Pass> passes = solveShield(n, task);
                if (passes.empty()) continue;
                ASSERT_TRUE(passes.back().d);
                const double d = *passes.back().d, R = grows ? R0 + d / 1000 : R0;
                EXPECT_GE(d, before) << DMD;
                before = d;
                const double needed = need(n, task, R).AK;
                if (needed > n.Kmin) { EXPECT_NEAR(K(d) / needed, 1, 0.05) << "d " << d << " R " << R; }
            }
        }
}

TEST(Shields, PromiseKept) {
    for (int NB : {1, 2, 3}) {
        for (int NSP : {1, 4, 6, 11})
            for (bool scatteredBeam : {false, true}) {
                const PhotonSpectrum s = tubeSpectrum(NSP, scatteredBeam);
                expectPromiseKept(beamNomogram(s, NB, tables::xray_thicknesses, tube).nomogram,
                                  [&](double d) { return 10 / behindShield(s, NB, d).dose; });
            }
        for (int number : {1, 10, 23}) {
            const PhotonSpectrum s = scatteredBremsstrahlung(number);
            expectPromiseKept(beamNomogram(s, NB, tables::brems_thicknesses, scattered).nomogram,
                              [&](double d) { return 6 / behindShield(s, NB, d).dose; });
        }
    }
}

/// Whatever is asked, the dose rate behind the shield is the permitted one.
TEST(Shields, RandomTasks) {
    Random random;
    auto between = [&](double low, double high) { return low * std::pow(high / low, random.RANDD()); };
    auto oneOf = [&](int n) { return 1 + int(n * random.RANDD()); };
    int beyond = 0;
    for (int i = 0; i < 400; ++i) {
        const int NB = oneOf(3), kind = oneOf(3);
        const PhotonSpectrum s = kind == 3 ? scatteredBremsstrahlung(oneOf(23)) : tubeSpectrum(oneOf(11), kind == 2);
        const Nomogram n = kind == 3 ? beamNomogram(s, NB, tables::brems_thicknesses, scattered).nomogram
                                     : beamNomogram(s, NB, tables::xray_thicknesses, tube).nomogram;
        const ShieldTask task{.Tp = between(0.01, 100),
                              .W = kind == 1 ? 1 : between(0.001, 6),
                              .R0 = between(0.01, 50),
                              .DMD = between(0.01, 1000),
                              .grows = oneOf(2) == 1};
        const std::vector<Pass> passes = solveShield(n, task);
        const double d = passes.empty() ? 0 : passes.back().d.value(), R = task.R0 + (task.grows ? d / 1000 : 0);
        const double rate = behindShield(s, NB, d).dose * task.Tp * task.W / (R * R);
        EXPECT_LT(rate / task.DMD, 1.05) << "task " << i << ", d " << d;
        if (passes.empty()) continue;
        EXPECT_FALSE(passes.back().extended);
        beyond += passes.back().AK > n.K.back();
    }
    EXPECT_GT(beyond, 20) << "thicker than the nomogram";
}

TEST(Shields, TubeWithFilter) {
    // An aluminium filter (concrete attenuates alike) weakens the tube; its output is all that the user knows.
    for (int NSP : {2, 4, 7, 11})
        for (double filter : {0.3, 1.2, 4.0}) { // g/cm2
            const PhotonSpectrum bare = tubeSpectrum(NSP, false);
            PhotonSpectrum filtered = bare;
            for (std::size_t j = 0; j < bare.photons.size(); ++j) {
                const double E = (bare.bounds[j] + bare.bounds[j + 1]) / 2;
                std::size_t i = 0;
                while (tables::attenuation[i + 1][4] < E) ++i;
                const auto &below = tables::attenuation[i], &above = tables::attenuation[i + 1];
                const double f = std::log(E / below[4]) / std::log(above[4] / below[4]);
                filtered.photons[j] *= std::exp(-below[5] * std::pow(above[5] / below[5], f) * filter);
            }
            const double PP = airDoseRate(filtered) / airDoseRate(bare);
            for (int NB : {1, 2, 3}) {
                const ShieldTask task{.PP = PP, .Tp = 5, .R0 = 2, .DMD = 2.5};
                const Nomogram n =
                    beamNomogram(filteredTube(NSP, false, PP), NB, tables::xray_thicknesses, tube).nomogram;
                const double behind = behindShield(filtered, NB, solveShield(n, task).back().d.value()).dose * 5 / 4;
                EXPECT_LT(behind / 2.5, 1.01) << NSP << " " << filter << " " << NB;
                EXPECT_GT(behind / 2.5, 0.6) << NSP << " " << filter << " " << NB;
            }
        }
}

TEST(Shields, PublishedThicknesses) {
    // NCRP 147, 1/10000 of the dose of a clinical tube, whose output is that of the second standard one. Never thinner.
    const struct {
        int NSP, NB;
        double mm;
    } cases[] = {{2, 1, 2.65}, {3, 1, 2.90}, {4, 1, 3.04}, {2, 3, 168}, {3, 3, 218}, {4, 3, 257}};
    for (auto [NSP, NB, mm] : cases) {
        const double PP = tables::standard_tubes[NSP - 1][1] * 1e6 / airDoseRate(tubeSpectrum(NSP, false));
        const Nomogram n = beamNomogram(filteredTube(NSP, false, PP), NB, tables::xray_thicknesses, tube).nomogram;
        const double d = n.thickness(1e4 * n.Kmin).value();
        EXPECT_GT(d / mm, 1) << NSP << " " << NB;
        EXPECT_LT(d / mm, 1.25) << NSP << " " << NB;
    }
}

TEST(Shields, Solver) {
    // A tenfold attenuation in each 10 mm, K from 1e-3 to 10.
    const std::vector<double> X{0, 10, 20, 30, 40}, K{1e-3, 1e-2, 0.1, 1, 10};
    const Nomogram n({.C = 10}, X, K);
    EXPECT_NEAR(n.Kmax, 1, 1e-12);
    EXPECT_NEAR(n.first().value(), 10, 1e-9);
    EXPECT_FALSE(n.tenthLayer(1e5)) << "beyond the table";
    auto solve = [&](double AK, bool grows, double R0 = 1) { // DMD so that K is needed at R0
        return solveShield(n, {.Tp = 1, .R0 = R0, .DMD = 10 / (R0 * R0 * AK), .grows = grows});
    };
    EXPECT_TRUE(solve(1e-3, false).empty()) << "just enough without a shield";
    EXPECT_NEAR(*solve(0.1, false).back().d, 20, 1e-9);
    EXPECT_EQ(solve(0.1, false).size(), 1u);
    EXPECT_GE(solve(0.1, true).size(), 2u);
    const std::vector<Pass> far = solve(1000, false); // by layers
    EXPECT_TRUE(far.back().extended);
    EXPECT_NEAR(*far.back().d, 60, 1e-9);
    // 1 mm from the source the shield itself makes the distance: the thickness that did it stays.
    const std::vector<Pass> near = solve(2e-3, true, 1e-3);
    EXPECT_LT(near.back().AK, n.Kmin);
    EXPECT_NEAR(*near.back().d, 10 * std::log10(2), 1e-9);
    // A little farther the passes would swing between far too much and next to nothing.
    const std::vector<Pass> swing = solve(0.158, true, 2e-3);
    EXPECT_NEAR(*swing.back().d, 8, 0.1) << swing.size() << " passes";
    // Less than a decade: no layer is known, so no thickness beyond the table either.
    const Nomogram thin({.C = 10}, {0, 1, 2}, {1, 2, 3});
    EXPECT_FALSE(thin.first());
    const std::vector<Pass> beyond = solveShield(thin, {.Tp = 1, .R0 = 1, .DMD = 0.1});
    ASSERT_EQ(beyond.size(), 1u);
    EXPECT_FALSE(beyond.back().d);
}
