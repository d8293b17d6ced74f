// Scores that labs with a task file have in common: energy by zone, what stays between the planes ZRI, and what became
// of the energy and charge of the source. A lab derives its scores from them:
//
//     class FluxScores : public DepthScores<FluxScores, FluxTask, 5> { .. };
//
// Its task is a TargetTask; of each kind of particles it scores so many values at each plane.
#pragma once
#include "physics/matter.h"
#include "physics/steps/weights.h"
#include "physics/tally.h"
#include "scoring/estimate.h"
#include "scoring/planes.h"
#include "sources/task_source.h"

inline double chargeOf(const Particle &p) {
    return p.NP == Particle::photon ? 0 : p.NP == Particle::electron ? -p.Q : p.Q;
}

template <class Lab, class Task, std::size_t N> class DepthScores {
public:
    /// In the zones: deposited energy, and what photons leave along their path (option NZON).
    enum InZone { EDEP, EDEP_AN };
    /// In the intervals between the planes i and i + 1; charge in elementary charges.
    enum InInterval { deposited, stoppedElectrons, stoppedProtons, charge };
    /// Sums without an error.
    enum Total {
        WNS,      // weight of the source particles
        ESRC_SUM, // their energy, MeV
        ESTOPG,   // energy of photons that ended below their cut-off or the weight floor
        QOUT,     // charge that left
        escapes   // energy that left: see escaped()
    };
    enum Face { front, back, side };              // as a particle leaves with NZ = -1, -2, -3
    enum Carrier { photons, electrons, protons }; // electrons together with positrons

    // Results per source particle (or decay)
    Estimate zone(InZone what, int NZ) const { return result(place(what, NZ)); }
    Estimate in(InInterval what, int interval) const { return result(place(what, interval + 1)); }
    /// One of the lab's values at a plane, or of the interval behind it.
    Estimate at(int what, int NP, int plane) const {
        return result(planes[std::size_t(NP)].sum(plane + 1, std::size_t(what)));
    }
    double sum(Total what) const { return tally.sum(what); }
    double total(Total what) const { return tally.mean(what, norm()); }
    /// Sum of the energy that left, MeV.
    double escaped(Face face, Carrier carrier) const { return tally.sum(place(face, carrier)); }

    /// What the results are divided by: histories, or the weight of the source particles if their energy has one.
    double norm() const { return task.source->NSW > 0 ? sum(WNS) : double(histories); }
    std::int64_t histories = 0;

    static constexpr int dumped[] = {60, 60}; // records of the main and additional store that end the log

    // --- what the histories call
    void emitted(const Particle &p, double weight) { tally.add(WNS, weight), tally.add(ESRC_SUM, p.E * p.Q); }
    /// Energy times weight that stays at the particle's position.
    void deposit(const Transport &t, double energy) {
        tally.add(place(EDEP, t.particle.NZ), energy);
        atDepth(t, deposited, energy);
        static_cast<Lab &>(*this).onTheSpot(t, energy);
    }
    /// A charge that comes to rest at the particle's position; a knocked out electron leaves a positive one.
    void rest(const Transport &t, double charge) { atDepth(t, DepthScores::charge, charge); }
    /// Electrons that end where photoabsorption by weight sets them free.
    void stoppedAtBirth(const Transport &t, double Q) { atDepth(t, stoppedElectrons, Q); }
    /// The particle has ended on the spot, with what is left of its energy.
    void stopped(const Transport &t, const Particle &p) {
        const double energy = p.E * p.Q;
        if (p.NP == Particle::photon) {
            tally.add(ESTOPG, energy);
            if (task.options.NEPG > 0) deposit(t, energy);
            return;
        }
        deposit(t, energy);
        rest(t, chargeOf(p));
        if (p.NP == Particle::electron) atDepth(t, stoppedElectrons, p.Q);
        if (p.NP == Particle::proton) atDepth(t, stoppedProtons, p.Q);
    }
    /// It has left; particle.NZ tells where.
    void left(const Transport &t) {
        const Particle &p = t.particle;
        constexpr Carrier carriers[] = {photons, electrons, electrons, protons};
        tally.add(place(Face(-1 - p.NZ), carriers[p.NP]), p.E * p.Q);
        tally.add(QOUT, chargeOf(p));
    }
    void keep() {
        tally.keep(), ++histories;
        for (auto &kind : planes) kind.keep();
    }
    void discard() {
        tally.discard();
        for (auto &kind : planes) kind.discard();
    }

protected:
    explicit DepthScores(const Task &task)
        : task(task)
        , common(place(charge, int(task.ZRI.size())) + 1) {
        planes.fill(RowTally<N>(task.ZRI.size() + 1));
    }

    /// A lab that scores deposits in places of its own hides this.
    void onTheSpot(const Transport &, double /*energy times weight*/) {}

    Estimate result(const HistorySum &sum) const { return {sum.mean(norm()), sum.error(norm())}; }
    Estimate result(std::size_t place) const { return result(tally[place]); }
    /// Results count in the first NSTR rings; with 0 in all.
    bool counts(const Transport &t) const { return task.NSTR == 0 || t.IR <= task.NSTR; }
    bool averages(const Particle &p) const { return flagged(task.options.weights.NZPR, p.NZ); }
    /// What a photon leaves along its path in the mean.
    static double absorbed(const Transport &t, const Medium &medium) {
        const Particle &p = t.particle;
        return t.step.S * p.E * p.Q * medium.energyAbsorption(p.E);
    }
    /// Scores the energy that a step leaves in its zone. Returns what a charged particle has lost, times its weight.
    double loseInZone(const Transport &t, const Medium &medium) {
        const Particle &p = t.particle;
        const bool photon = p.NP == Particle::photon;
        if (medium.vacuum) return 0;
        if (photon && averages(p)) tally.add(place(EDEP_AN, p.NZ), absorbed(t, medium));
        const double lost = photon ? 0 : (p.E - t.secondary.E - t.step.EKLION) * p.Q;
        tally.add(place(EDEP, p.NZ), lost);
        return lost;
    }
    /// How many of the planes ZRI lie behind the particle.
    int behind(const Particle &p) {
        if (!gap.holds(p.Z)) gap = PlaneGap::at(task.ZRI, planesBehind(task.ZRI, p.Z, p.NZI));
        return gap.behind;
    }
    /// A flight leaves the energy `lost` evenly between the planes ZRI. crossed(plane, at) is called for each plane on
    /// its way, at this share of it.
    template <class Crossed> void loseBetweenPlanes(const Transport &t, double lost, Crossed crossed) {
        const Particle &p = t.particle, &end = t.secondary;
        const double Z1 = end.NZ == -1 ? -1e-12 : end.Z; // through the front face, it crosses a plane there
        const bool scored = lost > 0 && counts(t);
        auto lose = [&](int behind, double share) {
            if (scored) tally.add(place(deposited, behind), lost * share);
        };
        if (int start = behind(p); gap.holds(Z1))
            lose(start, 1);
        else
            cutAtPlanes(
                task.ZRI, start, p.Z, Z1, [&](int behind, double from, double to) { lose(behind, to - from); },
                crossed);
    }
    void atDepth(const Transport &t, InInterval what, double value) {
        if (counts(t)) tally.add(place(what, behind(t.particle)), value);
    }

    /// What this history leaves at a plane.
    auto &atPlane(int NP, int plane) {
        RowTally<N> &row = planes[std::size_t(NP)];
        row.reached(plane + 1, plane + 1);
        return row[plane + 1];
    }
    static std::size_t place(Face face, Carrier carrier) { return escapes + 3 * std::size_t(face) + carrier; }
    std::size_t place(InZone what, int NZ) const { return zones + 2 * std::size_t(NZ) + what; }
    /// With so many planes behind it; what lies before the first and behind the last one is no result.
    std::size_t place(InInterval what, int behind) const {
        return zones + 2 * std::size_t(task.grid.zones() + 1) + std::size_t(behind) * (charge + 1) + what;
    }

    const Task &task;
    const std::size_t common; // places of these scores; those of the lab begin here
    PlaneGap gap;             // of the particle that was scored last
    Tally tally{0};           // the lab gives it its places
    /// By kind and the number of planes behind: a place is that of the last of them and of the interval behind it.
    std::array<RowTally<N>, 4> planes;

private:
    static constexpr std::size_t zones = escapes + 9;
};
