// uses: vemtra_shield
#include "vemtra/shield.h"
#include <gtest/gtest.h>

TEST(Vemtra, GivesTheKnownThicknesses) {
    const struct {
        Material material;
        bool barrier;
        double E, K, d;
    } cases[] = {
        {Water, false, 1.25, 10, 72.0000},     {Lead, false, 1.1, 10, 4.2100},
        {Concrete, false, 1.25, 100, 53.1429}, {Iron, false, 1.25, 100, 15.9642},
        {Lead, false, 1.25, 100, 8.3999},      {Iron, false, 0.05, 10, 0.1657},
        {Concrete, true, 1.25, 100, 51.8700},  {Tungsten, true, 1.25, 100, 5.4000},
        {Water, false, 10, 10, 140.7500},      {Lead, false, 0.12, 2, 0.0213},
    };
    for (const auto &c : cases) {
        const Shield shield = CalcShield(c.material, c.barrier, c.E, c.K);
        EXPECT_EQ(shield.verdict, Shield::Thickness);
        EXPECT_NEAR(shield.d, c.d, 0.00006) << "material " << c.material << ", " << c.E << " MeV";
    }
}

TEST(Vemtra, ThicknessRisesWithAttenuation) {
    for (int material = 0; material < materials; ++material)
        for (bool barrier : {false, true})
            for (double E = tableEnergies(material).from; E <= tableEnergies(material).to; E *= 1.01) {
                double thinner = 0;
                for (double K = 1.01; K < 1e12; K *= 1.5) {
                    const Shield shield = CalcShield(material, barrier, E, K);
                    ASSERT_EQ(shield.verdict, Shield::Thickness);
                    ASSERT_GT(shield.d, thinner) << "material " << material << ", " << E << " MeV, K " << K;
                    thinner = shield.d;
                }
            }
}

TEST(Vemtra, SaysWhyThereIsNoThickness) {
    EXPECT_EQ(CalcShield(Lead, false, 0.05, 10).verdict, Shield::EnergyOutside);
    EXPECT_EQ(CalcShield(Lead, false, 10.01, 10).verdict, Shield::EnergyOutside);
    EXPECT_EQ(CalcShield(Lead, false, 1, 1).verdict, Shield::NotNeeded);
    EXPECT_EQ(CalcShield(Lead, false, 1, 0).verdict, Shield::NoAttenuation);
    EXPECT_EQ(CalcShield(Lead, false, 1, -10).verdict, Shield::NoAttenuation);
}
