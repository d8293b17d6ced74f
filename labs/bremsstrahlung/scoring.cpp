#include "labs/bremsstrahlung/scoring.h"

BremsstrahlungScores::BremsstrahlungScores(const BremsstrahlungTask &task)
    : DepthScores(task)
    , estimators(task) {
    makeRoom(common);
}

void BremsstrahlungScores::placed(Particle &p) const {
    p.NZI = std::max(p.NZI, planesBehind(task.ZRI, p.Z, 0));
    p.NZD = std::max(p.NZD, planesBehind(estimators.barriers, p.Z, 0));
}

void BremsstrahlungScores::BREMSSTR_DPR(Transport &t, const Medium &medium) {
    Particle &p = t.particle;
    const Particle &end = t.secondary;
    const double E1 = p.NP == Particle::photon ? p.E : end.E + t.step.work;
    const bool scored = task.scores(p.NP), forward = end.Z > p.Z;
    fly(t, medium, [&](int plane, double at) {
        if (!forward || plane < p.NZI) return;
        p.NZI = plane + 1;
        if (!scored) return;
        auto &here = atPlane(p.NP, plane);
        here[number] += p.Q, here[energy] += (p.E + at * (E1 - p.E)) * p.Q;
    });
    const std::vector<double> &barriers = estimators.barriers;
    while (p.NZD < int(barriers.size()) && barriers[std::size_t(p.NZD)] <= end.Z) ++p.NZD;
    const bool back = end.NZ == -1 && p.Z > 0; // not a source particle that starts on the front face
    for (int plane = p.NZI; back && scored && plane < int(task.ZRI.size()); ++plane) {
        auto &here = atPlane(p.NP, plane);
        here[numberBack] += p.Q, here[energyBack] += E1 * p.Q;
    }
}

void BremsstrahlungScores::keep() {
    for (Spectra *spectra : {&estimators.forward.spectra, &estimators.backward.spectra}) spectra->keep(weight());
    DepthScores::keep();
}

void BremsstrahlungScores::discard() {
    DepthScores::discard();
    estimators.forward.spectra.discard(), estimators.backward.spectra.discard();
}
