// uses: lab_phantom pencil_beam
// The calculation of the PHANTOM lab without its window, from the text of a task file on.
#include "labs/phantom/steps.h"
#include "platform/files/codepage.h"
#include "tests/pencil_beam.h"
#include "tests/scratch.h"
#include <gtest/gtest.h>
#include <fstream>

namespace {

enum Substance { water = 1, air, lead, iron, aluminium, vacuum = 15 };

/// The records of a task between its header lines and its source, with what most tests want.
struct TaskText {
    std::string size = "100";          // XY_MAX, mm
    std::string grid = "20 1 1";       // cells along Z, X, Y
    std::string zones = "1\n3\n1 100"; // 100 mm of water, all of it a detector
    std::string beam = "0", regions = "0", focus = "0", rotation = "0";
    std::string DSMPER = "0.75", NEPG = "1", NANOSR = "0", absorption = "0", layer = "-1 1 1 1 1", fields = "0";
    std::int64_t histories = 10000;
    std::string recorder = "0", doseFile = "0 0";
    std::string source = "phan_ist\n0\n0\n0\n1\n0 0\n0 0 0\n1\n0"; // 1 MeV photons along the axis

    std::string text(int KCB) const {
        std::string all = std::to_string(KCB) + "*1";
        for (const std::string &record : {std::string("0"),
                                          size,
                                          grid,
                                          zones,
                                          beam,
                                          regions,
                                          focus,
                                          rotation,
                                          DSMPER,
                                          NEPG,
                                          NANOSR,
                                          absorption,
                                          layer,
                                          fields,
                                          std::to_string(histories),
                                          std::string("0"),
                                          std::string("0"),
                                          recorder,
                                          doseFile,
                                          std::string("0"),
                                          std::string("0"),
                                          source})
            all += "\n" + record;
        return all;
    }
};

struct PhantomRun {
    ScratchFolder scratch;
    Random random;
    Log log;
    Transport t{shippedMatter("PHANTOM/common"), random, log};
    std::unique_ptr<PhantomTask> task;
    std::unique_ptr<PhantomHistories> histories;

    explicit PhantomRun(const TaskText &text, bool now = true) {
        std::ofstream(scratch.path / "task.dfm") << to1251(text.text(t.matter.constants.KCB));
        RecordReader in(scratch.path / "task.dfm");
        t.EEL = t.EGL = t.EPL = 0.01;
        task = std::make_unique<PhantomTask>(in, TaskPlace{scratch.path / "task.dfm", "install/ist_rad.txt"}, t);
        histories = std::make_unique<PhantomHistories>(*task, t);
        if (!now) return;
        EXPECT_FALSE(runHistories(*histories, t));
    }
    double sum(std::size_t place) const { return histories->scores.sums.mean(place, double(t.NIST)); }
    double deposited() const {
        double all = 0;
        for (int NZ = 1; NZ <= task->phantom.LZ; ++NZ) all += sum(PhantomScores::zones + std::size_t(NZ));
        return all;
    }
    double escaped() const {
        double all = sum(PhantomScores::stoppedPhotons);
        for (std::size_t i = 0; i < 9; ++i) all += sum(PhantomScores::escapes + i);
        return all;
    }
    double inCells() const {
        double all = 0;
        const Tally &cells = histories->scores.cells;
        for (std::size_t i = 0; i < cells.size(); ++i) all += cells.mean(i, double(t.NIST));
        return all;
    }
};

} // namespace

TEST(Phantom, TheDepthDoseIsThatOfAPlainCylinder) {
    TaskText text;
    text.size = "500", text.histories = 200000;
    PhantomRun run(text);
    PencilBeam plain(run.t.matter,
                     {.energy = 1, .substance = water, .thickness = 10, .histories = 200000, .slabs = 20});
    plain.run();
    for (int slab = 0; slab < 20; ++slab) {
        const Tally &cells = run.histories->scores.cells;
        auto at = std::size_t(slab);
        double error = std::hypot(cells.error(at, 2e5), plain.depositedInSlab(slab).error);
        EXPECT_NEAR(cells.mean(at, 2e5), plain.depositedInSlab(slab).mean, 4 * error) << slab;
    }
}

// Sources of every kind in bodies of every kind: what is not deposited has left.
TEST(Phantom, EnergyIsDepositedOrEscapes) {
    const std::string bodies = "9\n"
                               "0\n2 5\n"
                               "7\n2 5 0 0 20 22 2 5 1\n"
                               "1\n7 10 10 0 40 30 8\n"
                               "61\n2 10 0 0 40 10 3\n"
                               "10\n7 30 0 0 50 30 8\n"
                               "12\n7 20 0 0 20 40 30 5\n"
                               "9\n2 10 0 0 40 20 5 4 2\n"
                               "13\n2 14 7 60 30 10 80\n"
                               "4\n2 50 0 0 50 50 1";
    struct {
        int NP0;
        double E0, Z0; // a positron that left would take its annihilation with it
    } const cases[] = {{Particle::photon, 6, -50},
                       {Particle::electron, 20, -50},
                       {Particle::positron, 2, 60},
                       {Particle::proton, 90, -50}};
    for (auto [NP0, E0, Z0] : cases) {
        TaskText text;
        text.grid = "20 20 20", text.zones = bodies, text.beam = "1\n0.1 1000", text.histories = 3000;
        text.source = "phan_ist\n1\n0\n" + std::to_string(NP0) + "\n" + std::to_string(E0) + "\n0 0\n0 0 " +
                      std::to_string(Z0) + "\n1\n60";
        PhantomRun run(text);
        double source = E0 + (NP0 == Particle::positron ? 2 * electronMass : 0);
        EXPECT_EQ(run.t.KSBOJ, 0);
        EXPECT_NEAR(run.deposited() + run.escaped(), source, 0.001 * source) << "kind " << NP0;
        EXPECT_GT(run.escaped(), 0);
    }
}

TEST(Phantom, CellsHoldWhatTheirZoneAbsorbs) {
    TaskText text;
    text.grid = "20 11 7", text.zones = "1\n3\n1 100", text.histories = 3000;
    text.source = "phan_ist\n1\n0\n1\n10\n0 0\n0 0 0\n1\n100";
    PhantomRun run(text);
    EXPECT_NEAR(run.inCells() / run.deposited(), 1, 1e-4);
}

TEST(Phantom, ParticlesGoAsFarAsTheyDo) {
    struct {
        int NP0;
        double E0;
        const char *thickness;
        double range; // cm of water
    } const cases[] = {{Particle::proton, 100, "90", 7.7}, {Particle::proton, 150, "170", 15.8}};
    for (auto &c : cases) { // half of the highest dose lies at the range
        TaskText text;
        text.grid = "170 1 1", text.zones = std::string("1\n3\n1 ") + c.thickness, text.histories = 400;
        text.source = "phan_ist\n0\n0\n3\n" + std::to_string(c.E0) + "\n0 0\n0 0 0\n1\n0";
        PhantomRun run(text);
        const Tally &cells = run.histories->scores.cells;
        std::size_t last = 0, most = 0;
        for (std::size_t i = 0; i < cells.size(); ++i)
            if (cells.sum(i) > cells.sum(most)) most = i;
        for (std::size_t i = most; i < cells.size(); ++i)
            if (cells.sum(i) > 0.8 * cells.sum(most)) last = i;
        EXPECT_NEAR((double(last) + 1) * run.task->detector.DZ_DET(), c.range, 0.02 * c.range);
    }
}
