// The photon step of every lab: straight flights from boundary to boundary until a collision, an exit or the end.
#pragma once
#include "physics/photon_coefficients.h"
#include "physics/photon_collisions.h"
#include "physics/steps/policy.h"
#include <cmath>

template <class Zones> struct PhotonPolicyIn : StepPolicyIn<Zones> {
    using StepPolicyIn<Zones>::StepPolicyIn;

    /// Asked before every flight: the photon ends here. Roulette and absorbing zones belong here.
    bool ends(Transport &t) { return t.particle.E < t.EGL || t.particle.Q < t.QMIN; }
    /// Splitting and forced collisions (weights.h). A code other than 0 ends the step, or begins another flight.
    int beforeFlight(Transport &, const Medium &) { return 0; }
    /// The share of its coefficient that decides how far the photon flies: below 1 its path is stretched. The step
    /// corrects the weight.
    double stretch(const Transport &) const { return 1; }
    /// The photon collides now: whether photoabsorption happens by weight instead of by chance. Estimators of what a
    /// collision can send out score here.
    bool averages(Transport &) { return false; }
    /// The products of a collision are known, those beside the two main ones still to be stored. A lab that books one
    /// of these in its own way sets its energy to 0.
    void collided(Transport &, Extras &) {}
    /// The photon has been absorbed by weight, and scattered with the rest of it. The deposit is known to the lab.
    void absorbed(Transport &, const AbsorbedShare &) {}
    /// t.particle is a Compton electron below its cut-off: scores its end, so that the photon can fly on at once. A lab
    /// that returns false gets it as any other particle.
    bool endsAtBirth(Transport &) { return false; }
};
using PhotonPolicy = PhotonPolicyIn<CylinderZones>;

/// The photon collides: extra products go to the main store, what is below its cut-off stays on the spot.
/// False when only the photon is left, which goes on as the current particle.
template <class Policy> bool collide(Policy &lab, Transport &t, const Medium &medium) {
    if (lab.averages(t)) {
        const AbsorbedShare left = STG2(t, medium);
        if (left.EDEP > 0) lab.deposited(t, left.EDEP);
        lab.absorbed(t, left);
        return true;
    }
    Extras extras = STG(t, medium);
    lab.collided(t, extras);
    Particle &p = t.particle;
    if (p.NP == Particle::electron && p.E < t.EEL && t.secondary.NP == Particle::photon && lab.endsAtBirth(t)) {
        p.NP = Particle::photon, p.E = t.secondary.E, p.direction() = t.secondary;
        return false;
    }
    double left = extras.EDEP * t.particle.Q;
    auto store = [&](int kind, double E, double Q, const Direction &direction, double cutoff) {
        if (E <= 0) return;
        if (E < cutoff) {
            left += E * Q;
            return;
        }
        Particle product = t.secondary;
        product.NP = kind, product.E = E, product.Q = Q, product.direction() = direction;
        if (!t.stores.SN.push(product)) lab.refused(t, E * Q);
    };
    store(Particle::electron, extras.EAUG, t.particle.Q, extras.auger, t.EEL);
    store(Particle::photon, extras.ELX, extras.QLX, extras.lRay, t.EGL);
    if (left > 0) lab.deposited(t, left);
    return true;
}

/// A flight of S1 cm, to a collision or to the boundary of the zone; secondary.NZ is the zone behind it. False when its
/// end lies nowhere.
template <class Policy>
bool travel(Policy &lab, Transport &t, const Medium &medium, double S1, const Boundary &boundary) {
    Particle &p = t.particle, &end = t.secondary;
    t.step.AL = boundary.AL, t.step.S1 = S1, t.step.S = S1 * medium.RO;
    end.E = p.E, end.direction() = p, end.NZ = boundary.NZ1;
    end.X = p.X + p.WX * S1, end.Y = p.Y + p.WY * S1, end.Z = p.Z + p.WZ * S1;
    end.TF = p.TF + S1 * (1 / lightSpeed);
    if (boundary.AL >= 0 && !lab.land(t)) return false;
    lab.flown(t, medium);
    p.X = end.X, p.Y = end.Y, p.Z = end.Z, p.TF = end.TF;
    p.direction() = end;
    lab.trackPoint(t);
    return true;
}

/// What `beforeFlight` returns when the photon is ready for another flight.
inline constexpr int fliesOn = -1;

template <class Policy> int photonStep(Policy lab, Transport &t) {
    Particle &p = t.particle;
    p.flown = 0; // electrons that it sets free begin their own way
    for (;;) {
        if (lab.ends(t)) {
            lab.stopped(t);
            return Policy::finished;
        }
        if (t.PEN) lab.trackPoint(t), t.PEN = false;

        const Medium &medium = t.matter[lab.substance(t)];
        double S1, stretch = 1;
        if (medium.vacuum) {
            S1 = lab.farAway();
        } else {
            t.photon = SBG(p.E, medium);
            if (int code = lab.beforeFlight(t, medium)) {
                if (code == fliesOn) continue;
                return code;
            }
            stretch = lab.stretch(t);
            S1 = -std::log(1 - t.random.RANDD()) / (stretch * t.photon.ST) * medium.volume;
        }
        Boundary boundary = lab.boundary(t, S1);
        if (!boundary.ok) return failed(lab, t, Fault::geometry);
        bool collides = boundary.AL < 0;
        if (collides && medium.vacuum) return failed(lab, t, Fault::emptyCollision);
        if (!collides) S1 = boundary.AL;
        if (stretch != 1) // as likely as nature has it
            p.Q *= std::exp((stretch - 1) * t.photon.ST * S1 * medium.RO) / (collides ? stretch : 1);
        if (!travel(lab, t, medium, S1, boundary)) return failed(lab, t, Fault::nowhere);
        if (!collides) {
            p.NZ = t.secondary.NZ;
            if (p.NZ < 0) {
                lab.left(t);
                return Policy::finished;
            }
            lab.enter(t);
            continue;
        }

        t.PEN = true;
        if (collide(lab, t, medium)) return secondaryWaits;
    }
}
