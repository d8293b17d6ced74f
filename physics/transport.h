// What every step of a history works on. A lab makes one Transport a run and passes it to the steps; nothing is global,
// so a run starts clean and a test sets up three lines:
//
//     Matter matter(constants);
//     Random random;
//     Log log;
//     Transport t(matter, random, log);
//
// Words of the secondary slot stand for the names with a 1 behind them: secondary.E is E1, secondary.X is X1.
#pragma once
#include "physics/matter.h"
#include "physics/particle.h"
#include "physics/stores.h"
#include "physics/zones.h"
#include "shell/numerics/random.h"
#include <cstdint>

class Log;

/// Photon coefficients of the current substance at the photon's energy, cm2/g.
struct PhotonCoefficients {
    double SFO = 0;   // photoabsorption
    double SKOMP = 0; // Compton scattering
    double SPAIR = 0; // pair production in both fields
    double ST = 0;    // their sum: coherent scattering is not followed
};

/// Words of the running step that several routines share and the failure dumps print.
struct StepWords {
    double S = 0;      // step, g/cm2
    double S1 = 0;     // the same, cm
    double AL = -1;    // distance to the boundary that GEOM found
    double SMM = 0;    // longest step that the scattering tables allow, g/cm2 (for protons SMP)
    double EKS = 0;    // energy at the end of the step
    double CA = 1;     // cosine of the step's deflection
    double work = 0;   // energy that an electric field gave on this step, MeV
    double EKLION = 0; // energy that inner-shell photons carried off on this step
};

/// How often a run's log has told of something that it tells only a few times.
struct Told {
    int absorptionShares = 0, geometry = 0, zoneZ = 0, zoneR = 0, mainStore = 0, additionalStore = 0;
    int faults = 0, discarded = 0;
};

struct Transport {
    Transport(const Matter &matter, Random &random, Log &log)
        : matter(matter)
        , random(random)
        , log(log) {}

    Particle particle;  // the one that is followed
    Particle secondary; // second product of an interaction; during a step, the state at its end
    int IZ = 1, IR = 1; // layer and ring of particle.NZ
    bool PEN = true;    // the next track point starts a new line
    Stores stores;

    const Matter &matter;
    Random &random;
    Log &log;

    double EEL = 0.01, EGL = 0.01, EPL = 0.01; // cut-offs of electrons and positrons, photons, protons, MeV
    double QMIN = 1e-10;                       // weight floor

    PhotonCoefficients photon;
    StepWords step;
    double E0 = 0; // energy of the history's source particle

    std::int64_t NIST = 0; // number of the current history
    int emitted = 0;       // its source particles that are done
    double sent = 0;       // energy of all source particles so far, MeV times weight
    double PESB = 0;       // energy lost in failed steps, MeV times weight
    int KSBOJ = 0;         // number of failed steps
    Told told;

    /// After an interaction the second product starts where the first stands, with its weight and marks.
    void handOver() {
        const Particle &p = particle;
        Particle &s = secondary;
        s.NZ = p.NZ, s.NZI = p.NZI, s.NZD = p.NZD;
        s.TF = p.TF, s.X = p.X, s.Y = p.Y, s.Z = p.Z;
        s.Q = p.Q, s.A1 = p.A1, s.TAG1 = p.TAG1, s.TAG2 = p.TAG2, s.TAG3 = p.TAG3, s.flown = p.flown;
    }
};

inline void ZoneGrid::enter(Transport &t) const {
    t.IR = ring(t.particle.NZ);
    t.IZ = t.particle.NZ - (t.IR - 1) * LZ;
}

/// Of two particles the one of lower energy is followed now, the other waits in the main store. The weaker one may end
/// on the spot instead, when ends(particle) says so; ended(particle, false) is then told. ended(particle, true) gets
/// the other one if the store has no room for it.
template <class Ends, class Ended> void followWeaker(Transport &t, Ends ends, Ended ended) {
    Particle &now = t.particle, &second = t.secondary;
    t.PEN = true;
    bool currentIsWeaker = second.E > now.E;
    const Particle &weaker = currentIsWeaker ? now : second, &stronger = currentIsWeaker ? second : now;
    bool weakerEnds = ends(weaker);
    if (weakerEnds)
        ended(weaker, false);
    else if (!t.stores.SN.push(stronger))
        ended(stronger, true);
    if (weakerEnds == currentIsWeaker) now = second;
}

/// A particle of 1e-6 MeV or less is dropped. Returns energy times weight of one that found no room.
double ZAS_SN(Transport &t);

/// For labs that score what ends: a photon or electron below its cut-off or the weight floor is not followed;
/// ended(particle) scores it, and what finds no room. Positrons have their photons still to send out.
template <class Ended> void storeOrEnd(Transport &t, Ended ended) {
    auto ends = [&](const Particle &p) {
        double cutoff = p.NP == Particle::photon ? t.EGL : p.NP == Particle::electron ? t.EEL : 0;
        return p.E <= 0 ? p.NP != Particle::positron : cutoff > 0 && (p.E < cutoff || p.Q < t.QMIN);
    };
    followWeaker(t, ends, [&](const Particle &p, bool) {
        if (p.E > 0) ended(p);
    });
}
