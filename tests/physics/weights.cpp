// uses: pencil_beam
// Weighted methods change errors, never means.
#include "physics/steps/weights.h"
#include "tests/pencil_beam.h"
#include <gtest/gtest.h>

namespace {

enum Substance { water = 2, lead = 24 }; // of the shipped constants

struct WeightedBeam : PencilBeam {
    WeightOptions options;
    bool roulette = false; // of photons that fly back

    struct PhotonStep : PencilStep<PhotonPolicy> {
        WeightedBeam &run;
        explicit PhotonStep(WeightedBeam &run)
            : PencilStep(run)
            , run(run) {}
        bool ends(Transport &t) {
            Particle &p = t.particle;
            if (run.roulette && p.WZ < 0 && p.A1 < 1 && p.E > t.EGL) {
                p.A1 = 1;
                if (!playRoulette(p, 0.3, t.random)) p.E = 0;
            }
            return PencilStep::ends(t);
        }
        int beforeFlight(Transport &t, const Medium &medium) { return beginFlight(run.options, *this, t, medium); }
        double stretch(const Transport &t) const { return stretchedPath(run.options, t); }
        bool averages(Transport &t) { return absorbsByWeight(run.options, t); }
    };
    struct ElectronStep : ChargedPencilStep<ElectronPolicy> {
        WeightedBeam &run;
        explicit ElectronStep(WeightedBeam &run)
            : ChargedPencilStep(run)
            , run(run) {}
        void beforeStep(Transport &t) { splitCharged(run.options, t); }
        void collide(Transport &t, const Medium &medium) { collideByWeight(run.options, t, medium); }
    };

    WeightedBeam(const Task &task, const WeightOptions &options, bool roulette = false)
        : PencilBeam(shippedMatter(task.energy < 3 ? "dat1demo" : "dat2demo"), task)
        , options(options)
        , roulette(roulette) {
        EXPECT_FALSE(runHistories(*this, t));
        EXPECT_EQ(t.KSBOJ, 0);
    }
    int photon(Transport &t) { return photonStep(PhotonStep(*this), t); }
    int electron(Transport &t) { return electronStep(ElectronStep(*this), t); }
};

void expectSameMeans(const WeightedBeam &weighted, const PencilBeam &natural, const char *method) {
    auto same = [&](PencilBeam::Result a, PencilBeam::Result b, const char *what) {
        EXPECT_NEAR(a.mean, b.mean, 4 * std::hypot(a.error, b.error)) << method << ": " << what;
    };
    same(weighted.deposited(), natural.deposited(), "deposited");
    for (auto face : {PencilBeam::front, PencilBeam::back}) {
        same(weighted.number(Particle::photon, face), natural.number(Particle::photon, face), "photons");
        same(weighted.energy(Particle::photon, face), natural.energy(Particle::photon, face), "their energy");
        same(weighted.energy(Particle::electron, face), natural.energy(Particle::electron, face), "electrons");
    }
}

} // namespace

TEST(Weights, OfPhotonsKeepTheMeans) {
    PencilBeam::Task task{.energy = 1,
                          .substance = water,
                          .thickness = 20,
                          .histories = 200000,
                          .localElectrons = true,
                          .layers = 4,
                          .rings = 20};
    PencilBeam natural(shippedMatter("dat1demo"), task);
    natural.run();
    EXPECT_NEAR(natural.energy(Particle::photon, PencilBeam::back).mean, 0.430, 0.008);

    task.histories = 100000, task.seed = 2;
    struct {
        const char *method;
        WeightOptions options;
        bool roulette = false;
    } const rows[] = {
        {"split", {.MDG = 3, .NMDG = 3, .EMDG = 0.1, .ZRM_G = 5}},
        {"forced collision", {.NPRZ = {0, 0, 1, 0, 1}}},
        {"stretched path", {.NOAN = 1, .IZ_NOAN = 2, .A_NOAN = 0.6}},
        {"roulette", {}, true},
    };
    for (const auto &r : rows) expectSameMeans(WeightedBeam(task, r.options, r.roulette), natural, r.method);

    task.energy = 0.15, task.substance = lead, task.thickness = 0.1; // here photoabsorption reigns
    WeightedBeam absorbed(task, {});
    expectSameMeans(WeightedBeam(task, {.NFOT = 3}), absorbed, "photoabsorption by weight");
}

TEST(Weights, OfElectronsKeepTheMeans) {
    PencilBeam::Task task{
        .kind = Particle::electron, .energy = 10, .substance = lead, .thickness = 0.3, .histories = 2000};
    WeightedBeam natural(task, {});
    task.seed = 2;
    WeightedBeam radiating(task, {.NTORM = 3, .ETORM = 0.1, .WR_MAX = 10});
    expectSameMeans(radiating, natural, "weighted bremsstrahlung");
    EXPECT_LT(radiating.energy(Particle::photon, PencilBeam::back).error,
              0.9 * natural.energy(Particle::photon, PencilBeam::back).error);
    expectSameMeans(WeightedBeam(task, {.NTORM = 1, .ETORM = 0.1, .WR_MAX = 2.5}), natural, "forward only");
    expectSameMeans(WeightedBeam(task, {.MDE = 2, .NMDE = 1, .EMDE = 0.1, .ZRM_E = 0.05}), natural, "split");

    PencilBeam::Task foil{
        .kind = Particle::electron, .energy = 2, .substance = water, .thickness = 0.02, .histories = 200000};
    WeightedBeam whole(foil, {});
    foil.seed = 2;
    expectSameMeans(WeightedBeam(foil, {.MDE = 3, .NMDE = 1, .EMDE = 0.1, .ZRM_E = 0.002}), whole, "split in a foil");

    task.kind = Particle::positron;
    WeightedBeam positrons(task, {});
    expectSameMeans(WeightedBeam(task, {.NANNIH = 1}), positrons, "annihilation by weight");
}
