// uses: constants
#include "tests/substances.h"
#include <gtest/gtest.h>

namespace {

struct InnerShells : testing::Test {
    // Carbon, aluminium, copper, silver, lead, and an alloy of copper and silver.
    std::unique_ptr<Constants> c = calculate(taskOf({{element(6)},
                                                     {element(13)},
                                                     {element(29)},
                                                     {element(47)},
                                                     {element(82)},
                                                     {element(29, 0.4), element(47, 0.6)}},
                                                    1000),
                                             {CPM, CLDP, SIEKL});
    const Column &E = c->TABE[0];
};

TEST_F(InnerShells, BelongToTheElementsThatHaveThem) {
    EXPECT_EQ(c->kShell.count[0], 0);
    EXPECT_EQ(c->kShell.range[0][0], 0);
    EXPECT_EQ(c->kShell.count[2], 1);
    EXPECT_EQ(c->lShell.count[2], 0) << "the L shell counts from Z 30";
    EXPECT_EQ(c->kShell.count[5], 2);
    EXPECT_EQ(c->lShell.count[5], 1);
    EXPECT_EQ(c->kShell.first[5], 6);
    EXPECT_FLOAT_EQ(c->kShell.range[0][5], 0.008981f);
    EXPECT_FLOAT_EQ(c->kShell.range[1][5], 0.025514f);
    EXPECT_EQ(c->lShell.row[4], 82 - 10);
    for (int e = 0; e < gridPoints; ++e) {
        EXPECT_EQ(c->kShellElectron[e][0] + c->kShellProton[e][0] + c->lShellElectron[e][2] + c->lShellProton[e][2], 0);
        double alloy = 0.4 * c->kShellElectron[e][2] + 0.6 * c->kShellElectron[e][3];
        EXPECT_NEAR(c->electron(ElectronQuantity::kShellElectron, 5)[e], alloy, 1e-9 * alloy);
    }
}

TEST_F(InnerShells, ElectronsIoniseFromTheBindingEnergyOn) {
    for (int slot : {1, 2, 3, 4}) {
        double U = elementShells(int(c->element[slot][0])).EK, highest = 0, at = 0;
        for (int e = 0; e < gridPoints && E[e] < 100 * U; ++e) {
            double cross = c->kShellElectron[e][slot];
            EXPECT_EQ(cross > 0, E[e] > U) << "slot " << slot << ", " << E[e] << " MeV";
            if (cross > highest) highest = cross, at = E[e] / U;
        }
        if (slot == 2 || slot == 3) { EXPECT_TRUE(at > 2 && at < 8) << "largest at " << at << " binding energies"; }
    }
}

TEST_F(InnerShells, ProtonCurvesAreSmoothAndAlikeInTheirOwnUnits) {
    // sigma U^2 depends on E / U only, nearly; it is largest where the proton is as fast as the electron.
    struct Peak {
        double height, place;
    };
    auto peak = [&](const double(&table)[gridPoints][slotRoom], int slot, double U) {
        Peak highest{0, 0};
        for (int e = 1; e < gridPoints; ++e) {
            double cross = table[e][slot], before = table[e - 1][slot];
            if (cross > highest.height) highest = {cross, E[e]};
            if (before > 0 && E[e] > 500 * U) {
                EXPECT_NEAR(cross / before, 1, 0.15) << "slot " << slot << ", " << E[e] << " MeV";
            }
        }
        double A = c->element[slot][1];
        return Peak{highest.height * A / 0.6022 * U * U * 1e6, highest.place / U / 1836};
    };
    for (int slot : {1, 2, 3}) {
        auto [height, place] = peak(c->kShellProton, slot, elementShells(int(c->element[slot][0])).EK);
        EXPECT_NEAR(height / 9e4, 1, 0.1) << "slot " << slot;
        EXPECT_NEAR(place, 1, 0.4) << "slot " << slot;
    }
    for (int slot : {3, 4}) {
        auto [height, place] = peak(c->lShellProton, slot, elementShells(int(c->element[slot][0])).EL3);
        EXPECT_NEAR(height / 3.6e5, 1, 0.1) << "slot " << slot;
        EXPECT_NEAR(place, 1, 0.4) << "slot " << slot;
    }
}

} // namespace
