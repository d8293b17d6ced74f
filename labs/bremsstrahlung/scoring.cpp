#include "labs/bremsstrahlung/scoring.h"

BremsstrahlungScores::BremsstrahlungScores(const BremsstrahlungTask &task)
    : DepthScores(task)
    , estimators(task) {
    tally = Tally(common + task.ZRI.size() * kinds * atPlane);
}

void BremsstrahlungScores::placed(Particle &p) const {
    p.NZI = std::max(p.NZI, planesBehind(task.ZRI, p.Z, 0));
    p.NZD = std::max(p.NZD, planesBehind(estimators.barriers, p.Z, 0));
}

void BremsstrahlungScores::BREMSSTR_DPR(Transport &t, const Medium &medium) {
    Particle &p = t.particle;
    const Particle &end = t.secondary;
    const double lost = loseInZone(t, medium), E1 = p.NP == Particle::photon ? p.E : end.E + t.step.work;
    const bool scored = task.scores(p.NP);
    const double Z1 = end.NZ == -1 ? -1e-12 : end.Z; // through the front face, it crosses a plane there
    auto lose = [&](int behind, double share) {
        if (lost > 0 && behind > 0 && behind < int(task.ZRI.size()))
            tally.add(place(deposited, behind - 1), lost * share);
    };
    if (int start = behind(p); gap.holds(Z1)) {
        lose(start, 1);
    } else {
        cutAtPlanes(
            task.ZRI, start, p.Z, Z1, [&](int behind, double from, double to) { lose(behind, to - from); },
            [&](int plane, double at) {
                if (Z1 < p.Z || plane < p.NZI) return;
                p.NZI = plane + 1;
                if (!scored) return;
                tally.add(place(number, p.NP, plane), p.Q);
                tally.add(place(energy, p.NP, plane), (p.E + at * (E1 - p.E)) * p.Q);
            });
    }
    const std::vector<double> &barriers = estimators.barriers;
    while (p.NZD < int(barriers.size()) && barriers[std::size_t(p.NZD)] <= end.Z) ++p.NZD;
    for (int plane = p.NZI; end.NZ == -1 && scored && plane < int(task.ZRI.size()); ++plane)
        tally.add(place(numberBack, p.NP, plane), p.Q), tally.add(place(energyBack, p.NP, plane), E1 * p.Q);
}

void BremsstrahlungScores::keep() {
    DepthScores::keep();
    estimators.forward.spectra.keep(), estimators.backward.spectra.keep();
}

void BremsstrahlungScores::discard() {
    DepthScores::discard();
    estimators.forward.spectra.discard(), estimators.backward.spectra.discard();
}
