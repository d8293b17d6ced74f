/*
 * Carries out the hard collisions of electrons, positrons and protons and leaves both products in
 * t.particle and t.secondary. For electrons and positrons, coefficients at the present energy come
 * from the tables, choose draws a kind by their shares, and carryOut performs it; protons only
 * ionise here. Every kind calls handOver before it writes the secondary.
 */
#include "physics/hard_collisions.h"
#include "physics/proton_collisions.h"

namespace {

HardCoefficients coefficients(const Transport &t, const ChargedTable &table, double E, double ionisesFrom) {
    int i = t.matter.gridIndex(E);
    // Linear between rows i and i + 1, so the table needs a row after i. At or below its threshold
    // a process counts as zero, whatever the rows say.
    double part = table.at(E, i).part;
    const HardRow *row = &table.hard[std::size_t(i)];
    auto value = [&](double HardRow::*column) { return row[0].*column + part * (row[1].*column - row[0].*column); };
    return {E > ionisesFrom ? value(&HardRow::ionisation) : 0, E > t.matter.EBR ? value(&HardRow::radiation) : 0,
            value(&HardRow::annihilation)};
}

/// Turns both products away from the direction before the collision, to opposite sides.
void flyApart(Transport &t, double cosCurrent, double cosSecondary) {
    Azimuth side = drawAzimuth(t.random);
    t.handOver();
    t.secondary.direction() = SDA(t.particle, cosSecondary, side);
    // Must come last, since both turns start from the particle's old direction.
    t.particle.direction() = SDA(t.particle, cosCurrent, side.opposite());
}

} // namespace

HardCoefficients SBE(const Transport &t, const Medium &medium, double E) {
    // Two electrons cannot be told apart and the slower counts as knocked out, so it gets at most
    // half of E. With EB = 0.2, an electron of 0.3 MeV does not ionise, but a positron does.
    return coefficients(t, medium.electron, E, 2 * t.matter.EB);
}
HardCoefficients SBP(const Transport &t, const Medium &medium, double E) {
    return coefficients(t, medium.positron, E, t.matter.EB);
}

// The knocked-out electron takes the place of t.particle and the projectile moves to t.secondary.
void knockOn(Transport &t, const KnockOn &products, int projectile) {
    flyApart(t, products.cosDelta, products.cosProjectile);
    t.particle.NP = Particle::electron, t.particle.E = products.delta;
    t.secondary.NP = projectile, t.secondary.E = products.rest;
}

void radiate(Transport &t, const Medium &medium) {
    auto [k, CK] = medium.radiator.MRD(t.particle.E, t.matter.EBR, t.random);
    t.handOver();
    t.secondary.NP = Particle::photon, t.secondary.E = k;
    t.secondary.direction() = SDA(t.particle, CK, drawAzimuth(t.random));
    // The projectile stays t.particle and keeps its direction; only its energy falls.
    t.particle.E -= k;
}

void annihilate(Transport &t) {
    PhotonPair pair = ANNIH(t.particle.E, t.random);
    flyApart(t, pair.cosSoft, pair.cosHard);
    t.particle.NP = t.secondary.NP = Particle::photon;
    t.particle.E = pair.soft, t.secondary.E = pair.hard;
}

HardCollision choose(const HardCoefficients &c, Random &random) {
    if (c.ST() <= 1e-7) return HardCollision::none;
    // With 0.03, 0.01 and 0.01, a random number of 0.7 gives r = 0.035, which lies between 0.03
    // and 0.04: radiation.
    double r = random.RANDD() * c.ST();
    if (r < c.ionisation) return HardCollision::ionisation;
    return r < c.ionisation + c.radiation ? HardCollision::radiation : HardCollision::annihilation;
}

void carryOut(Transport &t, const Medium &medium, HardCollision collision) {
    double E = t.particle.E, EB = t.matter.EB;
    int NP = t.particle.NP;
    switch (collision) {
    case HardCollision::ionisation:
        return knockOn(t, NP == Particle::positron ? BHABHA(E, EB, t.random) : MION(E, EB, t.random), NP);
    case HardCollision::radiation: return radiate(t, medium);
    case HardCollision::annihilation: return annihilate(t);
    // Zero energy tells that there is no second product.
    case HardCollision::none: t.handOver(), t.secondary.E = 0;
    }
}

void STE(Transport &t, const Medium &medium) { carryOut(t, medium, choose(SBE(t, medium, t.particle.E), t.random)); }
void STP(Transport &t, const Medium &medium) { carryOut(t, medium, choose(SBP(t, medium, t.particle.E), t.random)); }

void STPROT(Transport &t) { knockOn(t, IONP(t.particle.E, t.matter.EB, t.random), Particle::proton); }

// Annihilation at rest: the particle's energy is not used, and both photons get the electron's
// rest energy in opposite directions.
void ANNIHP(Transport &t) {
    t.handOver();
    t.particle.NP = t.secondary.NP = Particle::photon;
    t.particle.E = t.secondary.E = electronMass;
    t.particle.direction() = drawIsotropic(t.random);
    t.secondary.direction() = -t.particle.direction();
}
