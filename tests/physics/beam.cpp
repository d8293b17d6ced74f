// uses: sources
#include "platform/files/log.h"
#include "platform/files/stop.h"
#include "sources/beam.h"
#include "tests/scratch.h"
#include <gtest/gtest.h>

namespace {
Random random_;
Log nowhere;

struct Sums {
    double E = 0, weight = 0, WZ = 0, lowest = 1e9, highest = 0, least = 1;
};
Sums emit(BeamSource &source, int n = 200000) {
    Sums s;
    for (int i = 0; i < n; ++i) {
        SourceParticle p = FN_IST(source, random_, nowhere);
        s.E += p.E * p.WIST / n, s.weight += p.WIST / n, s.WZ += p.WZ * p.WIST / n;
        s.lowest = std::min(s.lowest, p.E), s.highest = std::max(s.highest, p.E);
        s.least = std::min(s.least, p.WX * source.axis.WX + p.WY * source.axis.WY + p.WZ * source.axis.WZ);
    }
    return s;
}
} // namespace

TEST(Beam, BuiltInSpectraAreSampledAlikeWithAndWithoutWeights) {
    struct {
        int kind;
        double E0, from, to;
        std::size_t intervals;
    } rows[] = {{BeamSource::xrayTube, 0.10005, 0.005, 0.1, 23},
                {BeamSource::xrayTube, 0.15, 0.005, 0.15, 33},
                {BeamSource::bremsstrahlung, 1, 0.01, 1, 43},
                {BeamSource::bremsstrahlung, 100.004, 0.01, 100, 55}};
    for (auto &row : rows) {
        BeamSource source;
        source.num_ist_e = row.kind, source.E0 = row.E0, source.Q0 = 2;
        loadSpectrum(source, "", nowhere);
        EXPECT_EQ(source.spectrum.density.size(), row.intervals);
        Sums analog = emit(source);
        source.NSW = 1;
        Sums weighted = emit(source, 2000000);
        EXPECT_TRUE(analog.lowest >= row.from && analog.highest <= row.to);
        EXPECT_NEAR(analog.E / source.meanEnergy, 1, 0.02);
        EXPECT_NEAR(weighted.E / source.meanEnergy, 1, 0.03);
        EXPECT_NEAR(weighted.weight, 1, 0.05);
        SourceParticle p = FN_IST(source, random_, nowhere);
        EXPECT_EQ(p.Q, 2 * p.WIST);
    }
    BeamSource source;
    source.num_ist_e = BeamSource::xrayTube, source.E0 = 0.1002; // between the rows
    EXPECT_THROW(loadSpectrum(source, "", nowhere), LabStop);
}

TEST(Beam, ConesGoRoundTheirAxis) {
    BeamSource source;
    source.axis = directionOf(30, 90);
    EXPECT_NEAR(source.axis.WY, 0.5, 1e-12);
    EXPECT_EQ(source.axis.WX, 0);
    EXPECT_EQ(FN_IST(source, random_, nowhere).WZ, source.axis.WZ); // a pencil beam keeps the axis
    source.num_angl = BeamSource::collimated, source.COS_UGK = std::cos(0.5);
    Sums cone = emit(source);
    EXPECT_GE(cone.least, source.COS_UGK - 1e-9);
    EXPECT_NEAR(cone.WZ, source.axis.WZ * (1 + source.COS_UGK) / 2, 0.001);
    double along = 0;
    for (int i = 0; i < 100000; ++i) along += IST_ORV(source, random_, nowhere).WZ / 100000; // this one round Z
    EXPECT_NEAR(along, (1 + source.COS_UGK) / 2, 0.001);
}

TEST(Beam, SpectrumOfAFileIsCheckedWhenItIsRead) {
    ScratchFolder scratch;
    const std::filesystem::path &folder = scratch.path;
    BeamSource source;
    source.num_ist_e = BeamSource::file;
    auto load = [&](const char *text) {
        std::ofstream(folder / "SPECTRUM.DAT") << text;
        loadSpectrum(source, folder, nowhere);
    };
    load("2 intervals\n1 2\n3 MeV\n 1 1");
    EXPECT_EQ(source.E0, 3);
    EXPECT_EQ(source.spectrum.area, 2);
    EXPECT_NEAR(emit(source).E, 2, 0.01);
    for (const char *wrong :
         {"61 1 2", "0\n1\n1", "2\n1 3 2\n1 1", "2\n1 2 3\n0 0", "2\n1 2 3\n2 -1", "2\n1 2 3\n1", ""})
        EXPECT_THROW(load(wrong), LabStop) << wrong;
    EXPECT_THROW(loadSpectrum(source, folder / "none", nowhere), LabStop);
}
