#include "labs/barrier/scoring.h"
#include "scoring/air.h"

BarrierScores::BarrierScores(const BarrierTask &task)
    : task(task)
    , planes(totals + 2 * std::size_t(task.grid.zones() + 1))
    , intervals(planes + task.ZRI.size() * kinds * atPlane)
    , slots(intervals + task.ZRI.size() * inInterval)
    , tally([this] {
        const BarrierTask &task = this->task;
        const int bins[] = {task.FE.count(), task.FE.count(), task.FE.count(),  task.FT.count(), task.FT.count(),
                            task.FR.count(), task.FR.count(), task.FTT.count(), task.FR.count()};
        for (std::size_t family = 0; family < offset.size(); ++family)
            offset[family] = slotSize, slotSize += std::size_t(bins[family]);
        return slots + std::size_t(task.slots()) * kinds * slotSize;
    }()) {}

double BarrierScores::norm() const { return task.source->NSW > 0 ? tally.sum(WNS) : double(histories); }

Estimate BarrierScores::result(std::size_t place) const {
    return norm() > 0 ? Estimate{tally.mean(place, norm()), tally.error(place, norm())} : Estimate{};
}

static double chargeOf(const Particle &p) {
    return p.NP == Particle::photon ? 0 : p.NP == Particle::electron ? -p.Q : p.Q;
}

/// How many of the planes ZRI lie behind the particle.
int BarrierScores::behind(const Particle &p) {
    if (!gap.holds(p.Z)) gap = PlaneGap::at(task.ZRI, planesBehind(task.ZRI, p.Z, p.NZI));
    return gap.behind;
}

void BarrierScores::atDepth(const Transport &t, InInterval what, double value) {
    if (!counts(t)) return;
    int interval = behind(t.particle) - 1;
    if (interval >= 0 && interval + 1 < int(task.ZRI.size())) add(what, interval, value);
}

void BarrierScores::deposit(const Transport &t, double energy) {
    add(EZONE, t.particle.NZ, energy);
    atDepth(t, deposited, energy);
}

void BarrierScores::placed(Particle &ray) const {
    ray.NZI = std::max(ray.NZI, planesBehind(task.ZRI, ray.Z, 0));
    ray.NZD = std::max(ray.NZD, planesBehind(task.ZRD, ray.Z, 0));
}

void BarrierScores::stopped(const Transport &t, const Particle &p) {
    const double energy = p.E * p.Q;
    if (p.NP == Particle::photon) {
        add(EPHSTOP, energy);
        if (task.options.NEPG > 0) deposit(t, energy);
        return;
    }
    deposit(t, energy);
    rest(t, chargeOf(p));
    if (p.NP == Particle::electron) atDepth(t, stoppedElectrons, p.Q);
    if (p.NP == Particle::proton) atDepth(t, stoppedProtons, p.Q);
}

void BarrierScores::left(const Transport &t) {
    const Particle &p = t.particle;
    constexpr Total through[][3] = {{EBWD_PH, EFWD_PH, ESIDE_PH},
                                    {EBWD_EP, EFWD_EP, ESIDE_EP},
                                    {EBWD_EP, EFWD_EP, ESIDE_EP},
                                    {EBWD_PR, EFWD_PR, ESIDE_PR}};
    add(through[p.NP][-1 - p.NZ], p.E * p.Q);
    add(QOUT, chargeOf(p));
}

void BarrierScores::ZRN2_DPR(Transport &t, const Medium &medium) {
    Particle &p = t.particle;
    const Particle &end = t.secondary;
    const double lost = p.NP == Particle::photon ? 0 : (p.E - end.E - t.step.EKLION) * p.Q;
    if (!medium.vacuum) {
        add(EZONE, p.NZ, lost);
        const std::vector<char> &NZPR = task.options.weights.NZPR;
        if (p.NP == Particle::photon && !NZPR.empty() && NZPR[std::size_t(p.NZ)])
            add(KZONE, p.NZ, t.step.S * p.E * p.Q * medium.energyAbsorption(p.E));
    }

    const bool scored = counts(t), forward = end.Z > p.Z;
    const double Z1 = end.NZ == -1 ? -1e-12 : end.Z; // through the front face, it crosses a plane there
    auto lose = [&](int behind, double share) {
        if (scored && lost > 0 && behind > 0 && behind < int(task.ZRI.size())) add(deposited, behind - 1, lost * share);
    };
    if (int start = behind(p); gap.holds(Z1)) {
        lose(start, 1);
    } else {
        const double S1 = std::max(t.step.S1, 1e-12), passing = p.Q / std::max(std::abs(end.Z - p.Z) / S1, 1e-6);
        cutAtPlanes(
            task.ZRI, start, p.Z, Z1, [&](int behind, double from, double to) { lose(behind, to - from); },
            [&](int plane, double at) {
                if (scored) add(fluence, p.NP, plane, passing);
                if (!forward || plane < p.NZI) return;
                if (scored) reach(t, plane, at);
                p.NZI = plane + 1;
            });
    }
    const int NZRD = int(task.ZRD.size());
    for (; forward && p.NZD < NZRD && task.ZRD[std::size_t(p.NZD)] <= end.Z; ++p.NZD)
        if (scored) toSlot(t, p.NZD, (task.ZRD[std::size_t(p.NZD)] - p.Z) / (end.Z - p.Z));
    if (end.NZ == -1 && scored) sentBack(t);
}

namespace {

/// The particle at a share of its flight.
struct Crossing {
    double E, u, X, Y, TF; // u is the cosine to the planes

    Crossing(const Transport &t, double at) {
        const Particle &p = t.particle, &end = t.secondary;
        auto between = [at](double from, double to) { return from + at * (to - from); };
        const bool photon = p.NP == Particle::photon;
        E = photon ? p.E : between(p.E, end.E + t.step.work);
        u = photon || p.WZ == end.WZ ? p.WZ : std::cos(between(std::acos(p.WZ), std::acos(end.WZ)));
        u = std::clamp(std::abs(u), 1e-6, 1.);
        X = between(p.X, end.X), Y = between(p.Y, end.Y), TF = between(p.TF, end.TF);
    }
};

} // namespace

/// The particle comes to a plane for the first time.
void BarrierScores::reach(const Transport &t, int plane, double at) {
    const Particle &p = t.particle;
    const Crossing here(t, at);
    if (p.NP != last.NP || here.E != last.E || here.u != last.u) // a photon keeps both over many planes
        last = {p.NP, here.E, here.u, leftInAir(p.NP, here.E, airDensity / here.u)};
    const double dose = last.dose * p.Q;
    add(number, p.NP, plane, p.Q);
    add(energy, p.NP, plane, here.E * p.Q);
    add(time, p.NP, plane, here.TF * p.Q);
    add(air, p.NP, plane, dose);
    if (p.NP == Particle::positron) add(air, Particle::electron, plane, dose);
    add(current, plane, chargeOf(p));
}

/// The particle leaves through the front face.
void BarrierScores::sentBack(const Transport &t) {
    const Particle &p = t.particle;
    const Crossing here(t, 1);
    const double dose = leftInAir(p.NP, here.E, airDensity / here.u) * p.Q;
    for (int plane = p.NZI; plane < int(task.ZRI.size()); ++plane) {
        add(numberBack, p.NP, plane, p.Q);
        add(energyBack, p.NP, plane, here.E * p.Q);
        add(airBack, p.NP, plane, dose);
        if (p.NP == Particle::positron) add(airBack, Particle::electron, plane, dose);
    }
    if (task.NALB == 0 || (task.NALB > 0 && p.NZD < task.NALB)) toSlot(t, task.albedoSlot(), 1);
}

void BarrierScores::toSlot(const Transport &t, int slot, double at) {
    const Particle &p = t.particle;
    if (!task.scores(p.NP)) return;
    const Crossing here(t, std::clamp(at, 0., 1.));
    const double degrees = std::acos(here.u) * (180 / std::numbers::pi);
    auto add = [&](Family family, const Bins &bins, double value, double what) {
        this->add(family, p.NP, slot, bins.find(value), what);
    };
    add(SPN, task.FE, here.E, p.Q), add(SPE, task.FE, here.E, here.E * p.Q);
    add(ANN, task.FT, degrees, p.Q), add(ANE, task.FT, degrees, here.E * p.Q);
    double R = std::sqrt(here.X * here.X + here.Y * here.Y);
    add(RDN, task.FR, R, p.Q), add(RDE, task.FR, R, here.E * p.Q);
    add(TMN, task.FTT, here.TF, p.Q);
    if (p.NP <= Particle::electron && task.NPSP_T > 0 && degrees > task.T1_SP && degrees < task.T2_SP)
        add(SPD, task.FE, here.E, p.Q);
    if (p.NP != Particle::photon) return;
    double left = here.E * MUEN_AIR(here.E) * airDensity / here.u, L = std::min(1., here.E / left) / here.u;
    shareAmongRings(task.FR, here.X, here.Y, p.WX * L, p.WY * L, [&](int ring, double part) {
        this->add(RDD, p.NP, slot, ring, std::min(left, here.E) * p.Q * part);
    });
}
