#include "labs/bremsstrahlung/scoring.h"

BremsstrahlungScores::BremsstrahlungScores(const BremsstrahlungTask &task)
    : estimators(task)
    , task(task)
    , planes(totals + std::size_t(task.grid.zones() + 1))
    , intervals(planes + task.ZRI.size() * kinds * atPlane)
    , tally(intervals + task.ZRI.size()) {}

/// How many of the planes ZRI lie behind the particle.
int BremsstrahlungScores::behind(const Particle &p) {
    if (!gap.holds(p.Z)) gap = PlaneGap::at(task.ZRI, planesBehind(task.ZRI, p.Z, p.NZI));
    return gap.behind;
}

void BremsstrahlungScores::deposit(const Transport &t, double energy) {
    tally.add(totals + std::size_t(t.particle.NZ), energy);
    int interval = behind(t.particle) - 1;
    if (interval >= 0 && interval + 1 < int(task.ZRI.size())) tally.add(intervals + std::size_t(interval), energy);
}

void BremsstrahlungScores::placed(Particle &p) const {
    p.NZI = std::max(p.NZI, planesBehind(task.ZRI, p.Z, 0));
    p.NZD = std::max(p.NZD, planesBehind(estimators.barriers, p.Z, 0));
}

void BremsstrahlungScores::stopped(const Transport &t, const Particle &p) {
    const double energy = p.E * p.Q;
    if (p.NP == Particle::photon) tally.add(ESTOPG, energy);
    if (p.NP != Particle::photon || task.options.NEPG > 0) deposit(t, energy);
}

void BremsstrahlungScores::left(const Transport &t) {
    const Particle &p = t.particle;
    constexpr Total through[] = {EBACK_PH, EBACK_EP, EBACK_EP, EBACK_PR};
    tally.add(std::size_t(through[p.NP] - 1 - p.NZ), p.E * p.Q); // exits are -1, -2, -3
}

void BremsstrahlungScores::BREMSSTR_DPR(Transport &t, const Medium &medium) {
    Particle &p = t.particle;
    const Particle &end = t.secondary;
    const bool photon = p.NP == Particle::photon, scored = task.scores(p.NP);
    const double lost = photon ? 0 : (p.E - end.E - t.step.EKLION) * p.Q;
    if (!medium.vacuum) tally.add(totals + std::size_t(p.NZ), lost);

    const double Z1 = end.NZ == -1 ? -1e-12 : end.Z; // through the front face, it crosses a plane there
    auto lose = [&](int behind, double share) {
        if (lost > 0 && behind > 0 && behind < int(task.ZRI.size()))
            tally.add(intervals + std::size_t(behind) - 1, lost * share);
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
                const double E = photon ? p.E : p.E + at * (end.E + t.step.work - p.E);
                tally.add(place(number, p.NP, plane), p.Q), tally.add(place(energy, p.NP, plane), E * p.Q);
            });
    }
    const std::vector<double> &barriers = estimators.barriers;
    while (p.NZD < int(barriers.size()) && barriers[std::size_t(p.NZD)] <= end.Z) ++p.NZD;
    if (end.NZ != -1 || !scored) return;
    const double E = photon ? p.E : end.E + t.step.work;
    for (int plane = p.NZI; plane < int(task.ZRI.size()); ++plane)
        tally.add(place(numberBack, p.NP, plane), p.Q), tally.add(place(energyBack, p.NP, plane), E * p.Q);
}

void BremsstrahlungScores::keep() {
    tally.keep(), ++histories;
    estimators.forward.spectra.keep(), estimators.backward.spectra.keep();
}

void BremsstrahlungScores::discard() {
    tally.discard();
    estimators.forward.spectra.discard(), estimators.backward.spectra.discard();
}
