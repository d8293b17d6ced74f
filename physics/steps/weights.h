// Weighted methods: they give the same means as nature with other errors. A lab's policies call them from their hooks:
//
//     int beforeFlight(Transport &t, const Medium &medium) { return beginFlight(options, *this, t, medium); }
//     double stretch(const Transport &t) const { return stretchedPath(options, t); }
//     bool averages(Transport &t) { return absorbsByWeight(options, t); }                         // photons
//     void beforeStep(Transport &t) { splitCharged(options, t); }                                 // the others
//     void collide(Transport &t, const Medium &medium) { collideByWeight(options, t, medium); }   // electrons
//
// or make a rule of their own of split, playRoulette and forceCollision.
#pragma once
#include "physics/hard_collisions.h"
#include "physics/steps/photon.h"
#include <tuple>
#include <vector>

/// What a task asks of them, with the names of the task files. Directions: 0 none, 1 forward, 2 backward, 3 all.
struct WeightOptions {
    int MDG = 0, NMDG = 1;          // copies of a photon when it is split, and its direction
    double EMDG = 1e7, ZRM_G = 1e6; // from this energy (MeV) and depth (cm) on
    int MDE = 0, NMDE = 1;          // the same for electrons and positrons
    double EMDE = 1e7, ZRM_E = 1e6;
    int NFOT = 0;                   // directions in which photoabsorption happens by weight
    int NTORM = 0;                  // directions in which bremsstrahlung does
    double ETORM = 1e6, WR_MAX = 1; // above this energy, and with so many photons in place of one
    int NANNIH = 0;                 // annihilation in flight: 0 as in nature, 1 by weight, 2 without its photons
    int NOAN = 0, IZ_NOAN = 0;      // above 0: the free path of photons is stretched in this layer
    double A_NOAN = 0;              // by which share of the coefficient, at most 0.9
    std::vector<char> NPRZ{};       // layers with forced collisions, from 1; empty without any
    std::vector<char> NZPR{};       // zones in which the energy of photons is absorbed along their path, from 1
};

inline bool towards(int directions, double WZ) {
    return directions == 3 || (directions == 1 && WZ > 0) || (directions == 2 && WZ < 0);
}
inline bool flagged(const std::vector<char> &flags, int number) {
    return std::size_t(number) < flags.size() && flags[std::size_t(number)];
}

/// Copies of a particle go to the main store, as far as its limit allows; all share its weight. A1 counts how often.
inline void split(ParticleStore &store, Particle &p, int copies) {
    copies = std::min(copies, store.free());
    if (copies <= 0) return;
    p.A1 += 1, p.Q /= copies + 1;
    for (int i = 0; i < copies; ++i) std::ignore = store.push(p); // free() has said that there is room
}
inline void split(Transport &t, int copies) { split(t.stores.SN, t.particle, copies); }

/// The particle lives on with this chance, and with a weight that makes up for those that do not.
inline bool playRoulette(Particle &p, double chance, Random &random) {
    if (random.RANDD() >= chance) return false;
    p.Q /= chance;
    return true;
}

/// An electron or positron is split once on its way.
inline void splitCharged(const WeightOptions &o, Transport &t) {
    const Particle &p = t.particle;
    if (o.MDE > 0 && p.A1 <= 0.5 && p.E >= o.EMDE && p.Q >= t.QMIN && p.Z >= o.ZRM_E && towards(o.NMDE, p.WZ))
        split(t, o.MDE);
}

/// A part of the photon passes its zone, the rest collides there; TAG1 then rises by 1.5. Where the way is too long
/// (more than one free path) or too short, the photon flies as ever: 0. For `beforeFlight`.
template <class Policy> int forceCollision(Policy &lab, Transport &t, const Medium &medium) {
    Boundary boundary = lab.boundary(t, lab.farAway());
    double coefficient = t.photon.ST * medium.RO, paths = coefficient * boundary.AL;
    if (!boundary.ok || boundary.AL < 1e-6 || paths > 1) return 0;
    Particle &p = t.particle;
    const Particle start = p;
    double collides = -std::expm1(-paths);

    p.Q = start.Q * (1 - collides);
    if (!travel(lab, t, medium, boundary.AL, boundary)) return failed(lab, t, Fault::nowhere);
    p.NZ = t.secondary.NZ;
    if (p.NZ < 0)
        lab.left(t);
    else if (!t.stores.SN.push(p))
        lab.refused(t, p.E * p.Q);

    p = start;
    p.Q = start.Q * collides;
    if (p.Q < t.QMIN) {
        lab.stopped(t);
        return Policy::finished;
    }
    double S1 = -std::log1p(-t.random.RANDD() * collides) / coefficient;
    travel(lab, t, medium, std::min(S1, 0.999999 * boundary.AL), {-1, p.NZ});
    p.TAG1 += 1.5, t.PEN = true;
    return collide(lab, t, medium) ? secondaryWaits : fliesOn;
}

/// Forced collisions in the layers that the task names, elsewhere splitting; each once on a photon's way.
template <class Policy> int beginFlight(const WeightOptions &o, Policy &lab, Transport &t, const Medium &medium) {
    const Particle &p = t.particle;
    if (p.TAG1 > 1 || t.stores.SN.free() < 1) return 0;
    if (flagged(o.NPRZ, t.IZ)) return flagged(o.NZPR, p.NZ) ? 0 : forceCollision(lab, t, medium);
    if (o.MDG > 0 && p.A1 <= 0.5 && p.E >= o.EMDG && p.Q >= t.QMIN && p.Z >= o.ZRM_G && towards(o.NMDG, p.WZ))
        split(t, o.MDG);
    return 0;
}

/// Forward the layer is thinner for photons, backward thicker.
inline double stretchedPath(const WeightOptions &o, const Transport &t) {
    return o.NOAN > 0 && t.IZ == o.IZ_NOAN ? 1 - o.A_NOAN * t.particle.WZ : 1;
}

inline bool absorbsByWeight(const WeightOptions &o, const Transport &t) {
    return o.NFOT && towards(o.NFOT, t.particle.WZ) && t.photon.SFO > 0.1 * t.photon.ST && t.stores.SN.free() > 0 &&
           !flagged(o.NPRZ, t.IZ);
}

/// Hard collision of an electron or positron. It happens as in nature and leaves the particle its weight;
/// bremsstrahlung comes as several photons that share the weight, and the particle pays for one of them. With NANNIH 1
/// a part of the positron annihilates at every collision. Returns the weight of positrons that annihilated: their
/// charge stays here.
inline double collideByWeight(const WeightOptions &o, Transport &t, const Medium &medium) {
    Particle &p = t.particle, &product = t.secondary;
    ParticleStore &store = t.stores.SN;
    const Particle before = p;
    HardCoefficients c = p.NP == Particle::positron ? SBP(t, medium, p.E) : SBE(t, medium, p.E);
    double annihilated = 0, others = c.ionisation + c.radiation;
    if (o.NANNIH == 1 && c.annihilation > 0 && others > 0 && store.free() >= 2) {
        annihilated = p.Q * c.annihilation / c.ST();
        annihilate(t);
        p.Q = product.Q = annihilated;
        std::ignore = store.push(p), std::ignore = store.push(product);
        p = before;
        p.Q -= annihilated, c.annihilation = 0;
    }

    HardCollision collision = choose(c, t.random);
    if (collision == HardCollision::annihilation) annihilated = p.Q;
    if (collision != HardCollision::radiation || before.E <= o.ETORM || !towards(o.NTORM, before.WZ)) {
        carryOut(t, medium, collision);
        if (collision == HardCollision::annihilation && o.NANNIH == 2) p.E = product.E = 0;
        return annihilated;
    }
    const Particle radiating = p;
    int photons = std::max(1, std::min(int(std::ceil(o.WR_MAX)), store.free() + 1));
    for (int i = 1; i <= photons; ++i) {
        p = radiating;
        radiate(t, medium);
        product.Q /= photons;
        if (!towards(o.NTORM, product.WZ) && !playRoulette(product, 0.5, t.random)) product.E = 0;
        if (i < photons && product.E > 0) std::ignore = store.push(product);
    }
    return annihilated;
}
