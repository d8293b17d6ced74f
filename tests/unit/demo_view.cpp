// uses: lab_demo
#include "labs/demo/histories.h"
#include "labs/demo/view.h"
#include "labs/shared/shown_histories.h"
#include "labs/shared/track_view.h"
#include <gtest/gtest.h>

TEST(DemoView, TheDrawingRestsByEnergy) {
    auto at = [](int NP, double E, double E0) { return pauseAt({NP, E, 0, 0, 0, false}, 40, E0); };
    EXPECT_EQ(at(Particle::electron, 1, 1), 40);
    EXPECT_EQ(at(Particle::electron, 0.25, 1), 20);
    EXPECT_EQ(at(Particle::electron, 200, 200), 20);
    EXPECT_EQ(at(Particle::photon, 0.01, 1), 40);
}

TEST(DemoView, TheCounterIsShownEverMoreRarely) {
    DisplaySchedule counter(2, demoPaces);
    std::vector<int> shown;
    for (int NIST = 1; NIST <= 1000; ++NIST)
        if (counter.due(NIST)) shown.push_back(NIST), counter.advance();
    std::vector<int> expected;
    for (int NIST = 2; NIST < 100; ++NIST) expected.push_back(NIST);
    for (int NIST = 100; NIST < 200; NIST += 5) expected.push_back(NIST);
    for (int NIST = 200; NIST < 500; NIST += 10) expected.push_back(NIST);
    for (int NIST = 500; NIST <= 1000; NIST += 20) expected.push_back(NIST);
    EXPECT_EQ(shown, expected);
}

TEST(DemoView, DrawnTracksGrowRare) {
    TrackPane pane;
    pane.fills = true, pane.frames.inner = {0, 0, 102, 102};
    pane.fit(100, 50); // a pixel is a centimetre
    std::vector<TrackPoint> photon = {{0, 1, 0, 0, 0, true}, {0, 1, 0, 0, 99, false}}, proton = photon;
    for (int Z = 0; Z < 90; ++Z) // electrons that it sets free on its way
        proton.push_back({1, 1, 0, 0, double(Z), true}), proton.push_back({1, 1, 0, 0.2, double(Z), false});
    auto drawn = [&](int all, bool alone, int NIST, const std::vector<TrackPoint> &track) {
        DrawnHistories histories;
        histories.all = all;
        int count = 0;
        for (int n = 1; n <= NIST; ++n)
            if (histories.begin(alone)) histories.fill(pane.widths(track)), ++count;
        return count;
    };
    EXPECT_EQ(drawn(0, true, 1000, photon), 1000);
    EXPECT_LT(drawn(0, false, 1000000, photon), 400);
    EXPECT_GT(drawn(0, false, 1000000, proton), 200);
    EXPECT_GE(drawn(500, false, 1000000, photon), 500);
}

TEST(DemoView, PiecesShorterThanAPixelJoin) {
    TrackPane pane;
    pane.fills = true, pane.frames.inner = {0, 0, 102, 102};
    pane.fit(100, 50); // a pixel is a centimetre
    auto point = [](int NP, double Z, bool PEN) { return TrackPoint{NP, 1, 0, 0, Z, PEN}; };
    const TrackPoint points[] = {point(1, 0, true),    point(1, 0.4, false), point(1, 0.8, false),
                                 point(1, 1.2, false), point(1, 1.3, false), // the end of a track is never lost
                                 point(0, 1.3, true),  point(0, 50, false),  point(2, 200, true),
                                 point(2, 10, false),                         // begins outside
                                 point(3, 90, true),   point(3, 200, false)}; // leaves
    std::vector<std::array<double, 3>> strokes;
    pane.strokes(points, [&](const TrackPoint &p, TrackView::Point from, TrackView::Point to) {
        strokes.push_back({double(p.NP), from.u, to.u});
    });
    const std::vector<std::array<double, 3>> expected = {{1, 0, 1.2}, {1, 1.2, 1.3}, {0, 1.3, 50}, {3, 90, 100}};
    EXPECT_EQ(strokes, expected);
}

TEST(DemoView, TracksLeaveThePictureWithoutABend) {
    TrackView view;
    view.xmatr = 10, view.ymitr = -5, view.ymatr = 5;
    const TrackPoint points[] = {{0, 1, 0, 0, 2, true}, {0, 1, 0, 20, 12, false}};
    view.lines(points, [](auto &, TrackView::Point, TrackView::Point to) {
        EXPECT_NEAR(to.u, 4.5, 1e-9);
        EXPECT_NEAR(to.v, 5, 1e-9);
    });
}

TEST(TrackPane, CylindersOfEveryShapeFitIntoTheirFrame) {
    TrackPane pane;
    pane.frames.inner = {195, 87, 1220, 868};
    for (int NGEOM : {1, 2, 3, 4})
        for (double ratio : {1e-5, 0.01, 0.1, 0.75, 5., 1e4}) { // radius to length
            SCOPED_TRACE(std::to_string(NGEOM) + ", " + std::to_string(ratio));
            pane.NGEOM = NGEOM;
            pane.fit(1, ratio);
            const Corners &box = pane.frames.projection, &frame = pane.frames.inner;
            EXPECT_GT(box.x1, frame.x1);
            EXPECT_GT(box.y1, frame.y1);
            EXPECT_LT(box.x2, frame.x2);
            EXPECT_LT(box.y2, frame.y2);
            bool keepsShape = NGEOM == 1 || (ratio > 0.03 && ratio < 10);
            EXPECT_NEAR(pane.dx_tr / pane.dy_tr, 1, keepsShape ? 0.06 : INFINITY);
        }
    auto corners = [&](int NGEOM) {
        pane.NGEOM = NGEOM;
        pane.fit(5, 5);
        const Corners &box = pane.frames.projection;
        return std::array{box.x1, box.y1, box.x2, box.y2};
    };
    EXPECT_EQ(corners(1), (std::array{320, 90, 1094, 864}));
    EXPECT_EQ(corners(2), (std::array{198, 92, 583, 863}));
}
