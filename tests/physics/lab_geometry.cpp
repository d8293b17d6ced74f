// uses: pencil_beam
// A lab with a geometry of its own in the particle steps: zones of two parts, a plane that turns particles, absorbers.
#include "physics/steps/electron.h"
#include "tests/pencil_beam.h"
#include <gtest/gtest.h>

namespace {

enum Substance { vacuum = 10, aluminium = 13 };

/// One zone: a plate of aluminium from its front to the plane `back`, nothing behind it.
struct PlateZones {
    const ZoneGrid &box;
    double back = 0.01;

    bool inPlate(const Particle &p) const { return p.Z < back || (p.Z == back && p.WZ < 0); }
    int substance(const Transport &t) const { return inPlate(t.particle) ? aluminium : vacuum; }
    Boundary boundary(Transport &t, double S1) const {
        const Particle &p = t.particle;
        double way = (back - p.Z) / p.WZ;
        return p.Z != back && way > 0 && way <= S1 ? Boundary{way, p.NZ} : GEOM(box, t, S1);
    }
    bool land(Transport &t) const {
        Particle &end = t.secondary;
        if (end.NZ > 0) end.Z = back;
        return true;
    }
    void enter(Transport &t) const { box.enter(t); }
    double room(const Transport &) const { return 0; }
    bool holds(const Transport &t, double, double, double Z) const {
        return Z > 0 && (Z < back) == inPlate(t.particle);
    }
    bool onPlane(const Transport &t, double near) const {
        double Z = t.particle.Z;
        return std::min({Z, std::abs(Z - back), 1 - Z}) < near;
    }
    double farAway() const { return 100; }
};

template <class Kind> struct Plate : Kind {
    double &energy; // energy that leaves
    Plate(const ZoneGrid &box, double &energy)
        : Kind({box})
        , energy(energy) {}
    void left(const Transport &t) { energy += t.particle.E; }
};

/// What a geometry forgets must not compile: a step that falls back on the cylinder calculates nonsense.
struct Forgetful : PlateZones {
    void onPlane() const = delete;
};
static_assert(LabZones<PlateZones> && !LabZones<Forgetful>);

struct Strict : PhotonPolicy {
    using PhotonPolicy::PhotonPolicy;
    bool land(Transport &) const { return false; }
};
struct Patient : Strict {
    using Strict::Strict;
    static constexpr int finished = 50;
    static constexpr bool discards(Fault) { return false; }
};

struct Absorbed : ElectronPolicy {
    using ElectronPolicy::ElectronPolicy;
    bool ends(const Transport &) const { return true; }
};
struct Unbalanced : Absorbed {
    using Absorbed::Absorbed;
    static constexpr bool annihilatesUnseen = false;
};

struct Box : ZoneGrid {
    Box() { ZG[2] = 1, RG[2] = 50, HOMEP = {0, aluminium}; }
};

struct Steps : testing::Test {
    Random random;
    Log log;
    Transport t{shippedMatter("dat1demo"), random, log};
    Box box;
    double left = 0;
    void source(int kind) {
        t.particle = {};
        t.particle.NP = kind, t.particle.E = t.E0 = 1;
        box.enter(t);
    }
};

} // namespace

// Behind the plate an electron loses no more, though the zone goes on.
TEST_F(Steps, PartsOfAZoneAreOfTheirOwnSubstance) {
    int n = 3000;
    for (int i = 0; i < n; ++i) {
        source(Particle::electron);
        while (electronStep(Plate<ElectronPolicyIn<PlateZones>>(box, left), t) == secondaryWaits)
            if (t.secondary.NP == Particle::electron) t.particle = t.secondary; // the faster one
    }
    PencilBeam plate(t.matter, {.kind = Particle::electron, .substance = aluminium, .thickness = 0.01, .histories = n});
    plate.run();
    double expected = plate.energy(Particle::electron, PencilBeam::back).mean;
    EXPECT_GT(expected, 0.9);
    EXPECT_NEAR(left / n, expected, 0.01);
    EXPECT_EQ(t.KSBOJ, 0);
}

TEST_F(Steps, AParticleInNoZoneEndsOrEndsItsHistoryAsTheLabWants) {
    box.ZG[2] = 1e-6;
    random.RANDD(); // the first of all is nearly 0
    source(Particle::photon);
    EXPECT_EQ(photonStep(Strict(box), t), 777);
    EXPECT_EQ(t.KSBOJ, 0); // the history loop counts it
    source(Particle::photon);
    EXPECT_EQ(photonStep(Patient(box), t), 50);
    EXPECT_EQ(t.KSBOJ, 1);
    EXPECT_EQ(t.PESB, 1);
}

TEST_F(Steps, APlaneMayTurnParticlesAndAZoneAbsorbThem) {
    struct Turned : Plate<PhotonPolicyIn<PlateZones>> {
        using Plate::Plate;
        bool land(Transport &t) const {
            if (t.secondary.NZ > 0) t.secondary.direction() = {0, 1, 0}, t.secondary.Z = 0.5;
            return true;
        }
    };
    random.RANDD(); // the first of all is nearly 0
    source(Particle::photon);
    photonStep(Turned(box, left), t);
    EXPECT_EQ(t.particle.NZ, -3);
    EXPECT_NEAR(t.particle.Y, 50, 1e-6);

    source(Particle::positron);
    EXPECT_EQ(electronStep(Absorbed(box), t), secondaryWaits); // it annihilates
    EXPECT_EQ(t.particle.NP, Particle::photon);
    EXPECT_EQ(t.particle.Z, 0);

    t.EGL = 0.6; // its photons end at once: only an energy balance needs them
    source(Particle::positron);
    EXPECT_EQ(electronStep(Absorbed(box), t), secondaryWaits);
    source(Particle::positron);
    EXPECT_EQ(electronStep(Unbalanced(box), t), Unbalanced::finished);
}
