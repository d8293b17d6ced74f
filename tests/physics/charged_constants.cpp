// uses: constants
#include "constants/columns.h"
#include "constants/lepton.h"
#include "constants/masses.h"
#include "platform/files/stop.h"
#include "tests/substances.h"
#include <cmath>
#include <gtest/gtest.h>

using E = ElectronQuantity;
using P = ProtonQuantity;

namespace {

enum { aluminium, copper, lead, carbon, liquid, air };

struct ChargedConstants : testing::Test {
    static void SetUpTestSuite() {
        std::vector<Element> gas = {element(6, 0.000124), element(7, 0.75527), element(8, 0.23178),
                                    element(18, 0.012827)};
        Task task = taskOf({{element(13)}, {element(29)}, {element(82)}, {element(6)}, water, gas}, 1050);
        task.substances[air].RO = 0.0012;
        c = calculate(task, {CPM, CLDP, SKK_DANN, CS_COS, CSZR, CSZRP, FGS});
    }
    static void TearDownTestSuite() { c.reset(); }
    static double electrons(E q, int nb, double T) { return quadratic(T, c->TABE[0], c->electron(q, nb)); }
    static double protons(P q, int nb, double T) { return quadratic(T, c->TABP[0], c->proton(q, nb)); }
    static inline std::unique_ptr<Constants> c;
};

TEST_F(ChargedConstants, ElectronsMeetPublishedLossesAndRanges) {
    struct {
        E quantity;
        int nb;
        double T, published, band; // ICRU 37
    } cases[] = {{E::ionLossElectron, aluminium, 1, 1.465, 0.01},
                 {E::ionLossElectron, copper, 1, 1.28, 0.01},
                 {E::ionLossElectron, lead, 1, 1.00, 0.01},
                 {E::ionLossElectron, carbon, 1, 1.63, 0.01},
                 {E::ionLossElectron, liquid, 1, 1.849, 0.015},
                 {E::ionLossElectron, liquid, 7, 1.928, 0.015}, // mostly density effect
                 {E::radiativeLossElectron, liquid, 10, 0.1832, 0.03},
                 {E::radiativeLossElectron, liquid, 100, 2.399, 0.03},
                 {E::totalRangeElectron, aluminium, 1, 0.555, 0.03},
                 {E::totalRangeElectron, liquid, 1, 0.437, 0.03},
                 {E::totalRangeElectron, liquid, 10, 4.98, 0.03}};
    for (auto [quantity, nb, T, published, band] : cases)
        EXPECT_NEAR(electrons(quantity, nb, T) / published, 1, band) << "substance " << nb << ", " << T << " MeV";
}

TEST_F(ChargedConstants, ProtonsMeetPublishedLossesAndRanges) {
    struct {
        int nb;
        double T, loss, range; // ICRU 49
    } cases[] = {{aluminium, 1, 171.9, 0.003945}, {aluminium, 10, 33.75, 0.1705}, {aluminium, 100, 5.676, 10.01},
                 {aluminium, 1000, 1.749, 412.4}, {lead, 1, 62.92, 0.01183},      {lead, 10, 17.78, 0.3528},
                 {lead, 100, 3.551, 16.52},       {lead, 1000, 1.185, 621.7},     {liquid, 1, 260.6, 0.002458},
                 {liquid, 10, 45.64, 0.123},      {liquid, 100, 7.286, 7.718},    {liquid, 1000, 2.211, 325.4},
                 {air, 1, 222.7, 0.002867},       {air, 10, 40.04, 0.1408},       {air, 100, 6.441, 8.744},
                 {air, 1000, 1.962, 367.2}};
    for (auto [nb, T, loss, range] : cases) {
        EXPECT_NEAR(protons(P::ionLoss, nb, T) / loss, 1, 0.025) << "substance " << nb << ", " << T << " MeV";
        EXPECT_NEAR(protons(P::totalRange, nb, T) / range, 1, 0.025) << "substance " << nb << ", " << T << " MeV";
    }
}

TEST_F(ChargedConstants, MuonsRadiateAsMuchAsTheyIoniseAtTheCriticalEnergy) {
    struct {
        int Z;
        double critical; // MeV, total energy; Particle Data Group
    } cases[] = {{6, 1.057e6}, {26, 3.47e5}, {82, 1.41e5}};
    Task task = taskOf({{element(6)}, {element(26)}, {element(82)}}, 1e6);
    task.EMA_MU = 2e6;
    auto muons = calculate(task, {CPM, CLDP});
    for (int nb = 0; nb < 3; ++nb) {
        auto &m = muons->muon;
        int i = 0;
        while (m.totalLoss[nb][i] < 2 * m.ionLoss[nb][i]) ++i;
        EXPECT_NEAR(m.energy[i] / cases[nb].critical, 1, 0.15) << "Z " << cases[nb].Z;
    }
}

TEST_F(ChargedConstants, MuonsLoseAllPairsBelowTheCutContinuously) {
    Task task = taskOf({{element(26)}}, 5000);
    task.EBPAR_MU = 5000; // more than any pair gets
    auto muons = calculate(task, {CPM, CLDP});
    auto &m = muons->muon;
    int last = gridPoints - 1;
    EXPECT_EQ(m.pair[0][last], 0);
    EXPECT_GT(m.pairLoss[0][last], 0);
    task.EBPAR_MU = 2.044;
    double without = calculate(task, {CPM, CLDP})->muon.loss[0][last];
    EXPECT_NEAR(m.loss[0][last] - without, m.pairLoss[0][last], 0.01 * m.pairLoss[0][last]);
}

// The shell correction is a series that fails for slow muons: in lead it would take 11 % of the loss away.
TEST_F(ChargedConstants, SlowMuonsLoseAsMuchAsProtonsOfTheirSpeed) {
    for (int nb : {aluminium, copper, lead}) {
        double T = c->muon.energy[0], proton = protons(P::ionLoss, nb, T * protonMass / muonMass);
        EXPECT_NEAR(c->muon.ionLoss[nb][0] / proton, 1, 0.04) << "substance " << nb;
    }
}

TEST_F(ChargedConstants, RangesRiseAndLossesAddUp) {
    for (int nb = 0; nb < c->KCB; ++nb)
        for (Lepton kind : leptons) {
            auto q = columnsOf(kind);
            auto at = [&](E quantity, int i) { return c->electron(quantity, nb)[i]; };
            EXPECT_EQ(at(q.opticalWay, 0), 0);
            for (int i = 1; i < gridPoints; ++i) {
                SCOPED_TRACE(testing::Message() << "substance " << nb << ", " << c->TABE[0][i] << " MeV");
                EXPECT_GT(at(q.range, i), at(q.range, i - 1));
                EXPECT_GT(at(q.totalRange, i), at(q.totalRange, i - 1));
                EXPECT_GE(at(q.opticalWay, i), at(q.opticalWay, i - 1));
                EXPECT_LE(at(q.loss, i), at(q.ionLoss, i) + at(q.radiativeLoss, i));
                EXPECT_GT(c->proton(P::range, nb)[i], c->proton(P::range, nb)[i - 1]);
                EXPECT_LE(c->proton(P::loss, nb)[i], c->proton(P::ionLoss, nb)[i]);
                EXPECT_GT(c->muon.range[nb][i], c->muon.range[nb][i - 1]);
            }
        }
}

// One step turns the particle by the mean cosine that the transport integral gives: the distribution, the step and the
// integral come from three different calculations.
TEST_F(ChargedConstants, AngularTablesHaveTheMeanCosineOfTheStep) {
    EXPECT_DOUBLE_EQ(c->probability[100], 0.5);
    EXPECT_DOUBLE_EQ(c->probability[300], 0.9);
    for (int nb = 0; nb < c->KCB; ++nb)
        for (Lepton kind : leptons)
            for (int j = 0; j < angularEnergies; ++j) {
                bool electron = kind == Lepton::electron;
                auto &table = electron ? c->angularElectron : c->angularPositron;
                double T = c->Eo[j][nb], step = (electron ? c->stepElectron : c->stepPositron)[j][nb], mean = 0;
                SCOPED_TRACE(testing::Message() << "substance " << nb << ", " << T << " MeV");
                EXPECT_EQ(table[0][j][nb], -1);
                EXPECT_EQ(table[400][j][nb], 1);
                for (int k = 1; k < angularCosines; ++k) {
                    double before = table[k - 1][j][nb], cosine = table[k][j][nb];
                    EXPECT_LE(before, cosine);
                    mean += (c->probability[k] - c->probability[k - 1]) * (before + cosine) / 2;
                }
                auto &range = c->electron(columnsOf(kind).range, nb),
                     &turned = c->electron(columnsOf(kind).transport, nb);
                double R = quadratic(T, c->TABE[0], range);
                double turn = quadratic(R, range, turned) - quadratic(R - step, range, turned);
                EXPECT_NEAR(mean / std::exp(-turn), 1, 0.01);
            }
}

TEST_F(ChargedConstants, DisplacementPointsAreEquallySpacedAndLessThanThePath) {
    for (auto *d : {&c->displacementElectron, &c->displacementPositron})
        for (int nb = 0; nb < c->KCB; ++nb)
            for (int j = 0; j < displacementPoints; ++j) {
                EXPECT_NEAR(d->point[j][nb], j * std::log(50 / 0.025) / 31, 1e-12);
                EXPECT_EQ(d->along[nb][j][0], 1);
                for (int k : {1, 2}) {
                    EXPECT_LT(d->along[nb][j][k], d->along[nb][j][k - 1]);
                    EXPECT_LT(d->aside[nb][j][k], d->aside[nb][j][k - 1]);
                    EXPECT_GT(d->along[nb][j][k], 0.5);
                }
            }
}

TEST(ChargedTables, ElementGivenTwiceIsThatElement) {
    Task task = taskOf({{element(29)}, {element(29, 0.3), element(29, 0.7)}});
    task.substances[1].RO = task.substances[0].RO;
    auto c = calculate(task, {CPM, CLDP, SKK_DANN, CS_COS, CSZR, CSZRP, FGS});
    for (int q = int(E::lossElectron); q <= int(E::elasticPositron); ++q)
        for (int i = 0; i < gridPoints; ++i)
            EXPECT_NEAR(c->electron(E(q), 1)[i], c->electron(E(q), 0)[i], 1e-9 * c->electron(E(q), 0)[i]) << q;
    for (int k = 0; k < angularCosines; ++k)
        EXPECT_NEAR(c->angularElectron[k][20][1], c->angularElectron[k][20][0], 1e-9);
}

TEST(ChargedTables, OnlyCondensedElementsAboveUraniumNeedTheProtonTable) {
    auto run = [](int Z, double RO, const char *folder) {
        Task task = taskOf({{element(Z)}});
        task.substances[0].RO = RO;
        return calculate(task, {CPM, CLDP}, folder)->proton(P::ionLoss, 0)[100];
    };
    EXPECT_GT(run(92, 19, "nowhere"), 0);
    EXPECT_GT(run(95, 0.001, "nowhere"), 0);
    EXPECT_THROW(run(95, 13, "nowhere"), LabStop);
    EXPECT_NEAR(run(95, 13, "install/CONST") / run(92, 19, "nowhere"), 1, 0.05);
}

} // namespace
