#include "labs/flux/scoring.h"
#include "scoring/air.h"
#include <functional>

/// Angles as cosines, which a flight has at hand: with the minus sign they ascend, too.
static Bins cosines(const Bins &angles) {
    std::vector<double> bounds;
    for (double angle : angles) bounds.push_back(-Bins::cosine(angle));
    return Bins(bounds);
}

FluxScores::FluxScores(const FluxTask &task)
    : DepthScores(task)
    , directions(cosines(task.FT))
    , planes(common)
    , pulses(planes + task.ZRI.size() * planeSize)
    , slots(pulses + 2 + std::size_t(task.response.NKAN_RF))
    , offset{0, std::size_t(task.FE.count()), std::size_t(task.FE.count() + task.FT.count())}
    , kindSize(offset[PHI_R] + std::size_t(task.FR.count()))
    , slotSize(kinds * kindSize + std::size_t(task.FR.count())) {
    for (int j = 0; j < task.FR.count(); ++j) thinnest = std::min(thinnest, task.FR.width(j));
    tally = Tally(slots + std::size_t(task.slots()) * slotSize);
}

Estimate FluxScores::FLZ(int NP, int interval) const {
    auto i = std::size_t(interval);
    return result(path(NP, interval)) / ((task.ZRI[i + 1] - task.ZRI[i]) * task.S_REZALT());
}

std::vector<double> FluxScores::RESF_1() const {
    std::vector<double> counts(std::size_t(task.response.NKAN_RF));
    for (std::size_t k = 0; k < counts.size(); ++k) counts[k] = tally.sum(pulses + 2 + k);
    return counts;
}

// ---- the detector: one pulse for each source particle, of a decay for each of its emissions
void FluxScores::emitted(const Particle &p, double weight) {
    DepthScores::emitted(p, weight);
    endPulse();
    pulse.Q = p.Q, pulse.QIST = weight;
}

void FluxScores::endPulse() {
    const double E = std::exchange(pulse.EDET_RF, 0) / pulse.Q;
    if (!(E > 0)) return;
    tally.add(pulses, pulse.QIST), tally.add(pulses + 1, E * pulse.QIST);
    if (int channel = task.response.channelOf(1000 * E)) tally.add(pulses + 1 + std::size_t(channel), pulse.QIST);
}

void FluxScores::keep() {
    endPulse();
    DepthScores::keep();
}

void FluxScores::discard() {
    pulse = {};
    DepthScores::discard();
}

void FluxScores::placed(Particle &p) const {
    p.NZI = planesBehind(task.ZRI, p.Z, p.NZI), p.NZD = planesBehind(task.ZRD, p.Z, p.NZD);
}

static double radiusOf(const Particle &p) { return std::sqrt(p.X * p.X + p.Y * p.Y); }

void FluxScores::onTheSpot(const Transport &t, double energy) {
    const Particle &p = t.particle;
    if (detects(p.NZ)) pulse.EDET_RF += energy;
    if (int slot = task.NSPS[std::size_t(p.NZD)]; slot >= 0 && counts(t) && !averages(p))
        tally.add(absorbedIn(slot, task.FR.find(radiusOf(p))), energy);
}

static double between(double from, double to, double at) { return from + at * (to - from); }

static double degrees(double cosine) { return std::acos(std::clamp(cosine, -1., 1.)) * (180 / std::numbers::pi); }

[[gnu::flatten]] void FluxScores::ZRN5_DPR(Transport &t, const Medium &medium) {
    Particle &p = t.particle;
    const Particle &end = t.secondary;
    const double lost = loseInZone(t, medium);
    if (detects(p.NZ)) pulse.EDET_RF += lost;

    const double Z1 = end.NZ == -1 ? -1e-12 : end.Z; // through the front face, it crosses a plane there
    const bool scored = counts(t);
    const bool photon = p.NP == Particle::photon;
    const int intervals = int(task.ZRI.size()) - 1;
    const double way = t.step.S1 * p.Q;
    const std::size_t first = path(p.NP, 0);
    auto piece = [&](int behind, double from, double to) {
        if (!scored || behind == 0 || behind > intervals) return;
        tally.add(first + std::size_t(behind - 1) * planeSize, way * (to - from));
        if (!photon && lost > 0) tally.add(place(deposited, behind - 1), lost * (to - from));
    };
    if (photon) { // it keeps its energy
        const std::size_t number = place(end.Z > p.Z ? TNZ : RNZ, Particle::photon, 0);
        const double Q = scored ? p.Q : 0, EQ = p.E * Q;
        p.NZI = cutAtPlanes(task.ZRI, p.NZI, p.Z, Z1, piece, [&](int plane, double) {
            const std::size_t here = number + std::size_t(plane) * planeSize;
            tally.add(here, Q), tally.add(here + 1, EQ);
        });
    } else {
        p.NZI = cutAtPlanes(task.ZRI, p.NZI, p.Z, Z1, piece, [&](int plane, double at) {
            if (scored) cross(t, plane, at);
        });
    }
    if (task.slots() == 0) return;

    const double left = photon == averages(p) ? (photon ? absorbed(t, medium) : lost) : 0; // photons in averaged zones
    Flight flight;
    if (task.scores(p.NP)) {
        flight.E1 = photon ? p.E : end.E + t.step.work;
        flight.energy = task.FE.holding(p.E, flight.E1);
        flight.angle = directions.find(-p.WZ);
        flight.turned = photon ? flight.angle : directions.find(-end.WZ);
    }
    if (photon && p.WX == 0 && p.WY == 0) {
        flight.ring = task.FR.count();
        shareAmongRings(task.FR, p.X, p.Y, 0, 0, [&](int ring, double) { flight.ring = ring; });
    }
    p.NZD = cutAtPlanes(
        task.ZRD, p.NZD, p.Z, Z1,
        [&](int behind, double from, double to) {
            if (int slot = task.NSPS[std::size_t(behind)]; slot >= 0 && scored && to > from)
                inLayer(t, flight, slot, from, to, left * (to - from));
        },
        [](int, double) {});
    if (end.NZ == -1 && scored && task.NALB > 0) sentBack(t);
}

bool FluxScores::stepwise(const Transport &t, double range) const {
    const Particle &p = t.particle;
    if (slotOf(t) < 0) return false;
    const bool scored = task.scores(p.NP);
    if (range < (scored ? 0.02 : 0.2) * thinnest) return false;
    const double R = radiusOf(p);
    const int ring = task.FR.find(R);
    return (ring > 0 && R - task.FR.from(ring) < range) || (ring + 1 < task.FR.count() && task.FR.to(ring) - R < range);
}

void FluxScores::crept(const Transport &t, double S1) {
    const Particle &p = t.particle;
    if (counts(t) && p.NZI > 0 && p.NZI < int(task.ZRI.size())) tally.add(path(p.NP, p.NZI - 1), S1 * p.Q);
    if (watches(t)) tally.add(place(PHI_R, p.NP, slotOf(t), task.FR.find(radiusOf(p))), S1 * p.Q);
}

/// A charged particle crosses a plane at this share of its flight.
void FluxScores::cross(const Transport &t, int plane, double at) {
    const Particle &p = t.particle, &end = t.secondary;
    const bool forward = end.Z > p.Z;
    const double E = between(p.E, end.E + t.step.work, at);
    tally.add(place(forward ? TNZ : RNZ, p.NP, plane), p.Q);
    tally.add(place(forward ? TEZ : REZ, p.NP, plane), E * p.Q);
    const double u = p.WZ == end.WZ ? p.WZ : std::cos(between(std::acos(p.WZ), std::acos(end.WZ), at / 2));
    tally.add(planes + std::size_t(plane) * planeSize, u * chargeOf(p));
}

/// A particle slows down from one energy to the other. Calls share(j, part) with the part of its path in each interval:
/// paths go as measure(E) does, short ones as the energy itself.
static void shareAmongEnergies(const Bins &FE, double one, double other, auto measure, auto share) {
    const double high = std::max(one, other), low = std::min(one, other);
    int j = FE.find(high);
    if (low == high) return share(j, 1.);
    const double from = measure(high), whole = from - measure(low);
    for (double E = high, at = from; E > low; --j) {
        E = j > 0 ? std::max(low, FE.from(j)) : low;
        const double next = measure(E);
        share(j, (at - next) / whole);
        at = next;
    }
}

void FluxScores::slowed(const Transport &t, const ChargedTable &table, double E1, double S1) {
    const Particle &p = t.particle;
    auto add = [&](int j, double part) { tally.add(place(PHI_E, p.NP, slotOf(t), j), S1 * part * p.Q); };
    if (p.E <= task.FE.to(interval) && E1 > task.FE.from(interval)) return add(interval, 1); // like the last one
    shareAmongEnergies(
        task.FE, p.E, E1, [&](double E) { return table.at(E, t.matter.gridIndex(E))(&ChargedRow::Rn); }, add);
    interval = task.FE.find(E1);
}

void FluxScores::headed(const Transport &t, double S1) {
    const Particle &p = t.particle;
    tally.add(place(PHI_T, p.NP, slotOf(t), directions.find(-p.WZ)), S1 * p.Q);
}

/// A part of a flight in a layer with differential results, on which the energy `left` stays.
void FluxScores::inLayer(const Transport &t, const Flight &flight, int slot, double from, double to, double left) {
    const Particle &p = t.particle, &end = t.secondary;
    const double path = t.step.S1 * (to - from) * p.Q;
    const bool scored = task.scores(p.NP);
    const std::size_t energies = place(PHI_E, p.NP, slot, 0), angles = energies + offset[PHI_T],
                      rings = energies + offset[PHI_R], absorbed = absorbedIn(slot, 0);
    auto add = [&](std::size_t first, int j, double value) { tally.add(first + std::size_t(j), value); };
    if (scored) {
        const double turned = flight.turned == flight.angle ? 0 : (from + to) / 2; // anywhere with equal chance
        add(angles, flight.angle, path * (1 - turned)), add(angles, flight.turned, path * turned);
        if (flight.energy >= 0)
            add(energies, flight.energy, path);
        else
            shareAmongEnergies(task.FE, between(p.E, flight.E1, from), between(p.E, flight.E1, to), std::identity(),
                               [&](int j, double part) { add(energies, j, path * part); });
    }
    if (!scored && left <= 0) return;
    auto inRing = [&](int ring, double part) {
        if (scored) add(rings, ring, path * part);
        if (left > 0) add(absorbed, ring, left * part);
    };
    if (flight.ring >= 0) {
        if (flight.ring < task.FR.count()) inRing(flight.ring, 1);
        return;
    }
    const double X = between(p.X, end.X, from), Y = between(p.Y, end.Y, from);
    shareAmongRings(task.FR, X, Y, (end.X - p.X) * (to - from), (end.Y - p.Y) * (to - from), inRing);
}

/// It leaves through the front face.
void FluxScores::sentBack(const Transport &t) {
    const Particle &p = t.particle, &end = t.secondary;
    if (!task.scores(p.NP)) return;
    const double E = p.NP == Particle::photon ? p.E : end.E + t.step.work;
    const double passing = p.Q / std::max(std::abs(end.WZ), 1e-6);
    auto add = [&](Family family, const Bins &bins, double value) {
        tally.add(place(family, p.NP, task.albedoSlot(), bins.find(value)), passing);
    };
    add(PHI_E, task.FE, E), add(PHI_T, task.FT, degrees(end.WZ)), add(PHI_R, task.FR, std::hypot(end.X, end.Y));
}
