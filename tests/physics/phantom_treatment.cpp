// uses: lab_phantom
// What a treatment could be judged by.
#include "tests/phantom_run.h"

namespace {

/// A cube of water in air, behind a beam detector of the same water, under 1.25 MeV photons. The dose is asked for in
/// its middle.
struct Treatment : TaskText {
    std::string zones_ = "5\n2 5 0 0 30 2 1 14 1\n0\n2 125\n4\n2 100 0 0 50 50 1\n0\n2 ", behind = "150";
    std::string inFront = "5\n0\n14 20\n";
    double Z0 = 0;
    int angle = 0;

    Estimate time() {
        size = "200", grid = "5 5 5", zones = inFront + zones_ + behind;
        beam = "1\n0.02 100", focus = "1\n2 50 50 50", histories = 200000;
        rotation = "1\n2\n1\n" + std::to_string(angle) + "\n1\n50 50 50";
        source = "phan_ist\n1\n0\n0\n1.25\n0 0\n0 0 " + std::to_string(Z0) + "\n1\n20";
        PhantomRun run(*this);
        run.histories->doses.PHAN_DCALC(run.t.NIST);
        return run.histories->doses.TFD;
    }
};

} // namespace

TEST(Treatment, TheSameBeamTakesTheSameTime) {
    const Estimate near = Treatment().time();
    const double farther = (920. / 20) * (920. / 20); // the beam detector's dose rate falls with the square
    struct {
        const char *what;
        double times;
        std::function<void(Treatment &)> change;
    } const cases[] = {
        {"the source before the phantom", farther, [](Treatment &one) { one.Z0 = -900; }},
        {"the same way through vacuum", farther, [](Treatment &one) { one.inFront = "5\n0\n14 920\n"; }},
        {"from behind", 1, [](Treatment &one) { one.angle = 180; }},
        {"from above, in a narrow phantom", 1, [](Treatment &one) { one.angle = 90, one.behind = "5"; }},
    };
    for (auto &[what, times, change] : cases) {
        Treatment one;
        change(one);
        const Estimate time = one.time() / times;
        EXPECT_NEAR(time.value, near.value, 4 * std::hypot(time.error, near.error)) << what;
        EXPECT_LT(time.error, 0.05 * time.value);
    }
}

TEST(Treatment, ABeamDetectorBehindThePlaneOfRotationIsRefused) {
    Treatment close;
    close.zones_ = "5\n2 5 0 0 30 2 1 14 1\n0\n2 15\n4\n2 100 0 0 50 50 1\n0\n2 ";
    try {
        close.time();
        FAIL();
    } catch (const LabStop &stop) {
        EXPECT_NE(std::string(stop.what()).find("кончается на Z= 25.0 мм"), std::string::npos);
    }
}

// Bone before the water: where the circle ends within it, a beam from the side begins behind it.
TEST(Treatment, TheCircleOfRotationShouldHoldTheWholeBody) {
    TaskText text;
    text.size = "250", text.zones = "3\n0\n2 150\n1\n2 60 0 0 60 60 8\n4\n2 120 0 0 60 60 1";
    text.rotation = "1\n2\n1\n90\n1\n60 60 60";
    PhantomRun run(text, false);
    Rotation &rotation = run.task->rotation;
    EXPECT_TRUE(rotation.leavesOut(run.task->phantom));
    rotation.RYZ_ROT = 14;
    EXPECT_FALSE(rotation.leavesOut(run.task->phantom));
}
