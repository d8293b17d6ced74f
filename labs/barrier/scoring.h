// The results of a BARRIER run: energies in the zones, what crosses the planes, and its distributions.
#pragma once
#include "labs/barrier/task.h"
#include "physics/faults.h"
#include "physics/tally.h"
#include "scoring/estimate.h"
#include "scoring/planes.h"

class BarrierScores {
public:
    explicit BarrierScores(const BarrierTask &task);

    /// At the planes ZRI, for each kind of particle. What is "back" left through the front face, and counts at all
    /// planes that it had not reached: the albedo of a barrier that ends there. The dose in air of electrons is that of
    /// electrons and positrons together.
    enum AtPlane { number, energy, numberBack, energyBack, air, airBack, time, fluence };
    /// In the intervals between the planes i and i + 1 (charge and current in elementary charges; current at plane i).
    enum InInterval { deposited, stoppedElectrons, stoppedProtons, charge, current };
    /// In the zones: deposited energy, and its share from photons by their path (option NZON).
    enum InZone { EZONE, KZONE };
    /// Distributions at a slot, over FE (spectra by number and energy, in the window of angles), FT, FR and FTT.
    /// RDD is the energy that photons leave in air, over FR.
    enum Family { SPN, SPE, SPD, ANN, ANE, RDN, RDE, TMN, RDD };
    /// Sums without an error.
    enum Total {
        WNS,      // weight of the source particles
        ESUM_IST, // their energy, MeV
        EBWD_PH,  // left through the front face: photons
        EFWD_PH,  // through the back face
        ESIDE_PH, // through the side
        EBWD_EP,  // electrons and positrons
        EFWD_EP,
        ESIDE_EP,
        EBWD_PR, // protons
        EFWD_PR,
        ESIDE_PR,
        EPHSTOP, // photons that ended below their cut-off or the weight floor
        QOUT     // charge that left
    };

    // Results per source particle (or decay), of a plane, zone or bin.
    Estimate at(AtPlane what, int NP, int plane) const { return result(place(what, NP, plane)); }
    Estimate in(InInterval what, int interval) const { return result(place(what, interval)); }
    Estimate zone(InZone what, int NZ) const { return result(place(what, NZ)); }
    Estimate bin(Family family, int NP, int slot, int j) const { return result(place(family, NP, slot, j)); }
    double total(Total what) const { return tally.mean(place(what), norm()); }
    double sum(Total what) const { return tally.sum(place(what)); }

    /// What the results are divided by: histories, or the weight of the source particles if their energy has one.
    double norm() const;
    std::int64_t histories = 0;

    // --- what the histories call
    static constexpr FaultTitles faults{
        "* Сбой ZRN2_PHT * ФОТОНЫ * NIST=", "* Сбой ZRN2_ELP NIST=", "* Сбой ZRN2_PRT * ПРОТОНЫ * NIST="};
    static constexpr const char *discarded = "***** Сбой  ZARNE2***** NIST=",
                                *fullStore = "      ZRN2_INSN)     ВНИМАНИЕ! ";

    /// A source particle, with the weight that its energy and direction have.
    void emitted(const Particle &p, double weight) { add(WNS, weight), add(ESUM_IST, p.E * p.Q); }
    void flown(Transport &t, const Medium &medium) { ZRN2_DPR(t, medium); }
    /// A piece of path from t.particle to t.secondary. The particle's NZI and NZD, the planes and barriers that it has
    /// reached, follow it.
    void ZRN2_DPR(Transport &t, const Medium &medium);
    /// Energy times weight that stays at the particle's position.
    void deposit(const Transport &t, double energy);
    /// A charge that comes to rest at the particle's position; a knocked out electron leaves a positive one.
    void rest(const Transport &t, double charge) { atDepth(t, BarrierScores::charge, charge); }
    /// An X-ray may start behind planes that its particle has not been seen to reach yet.
    void placed(Particle &ray) const;
    /// The particle has ended on the spot, with what is left of its energy.
    void stopped(const Transport &t, const Particle &p);
    /// It has left; particle.NZ tells where.
    void left(const Transport &t);

    void add(AtPlane what, int NP, int plane, double value) { tally.add(place(what, NP, plane), value); }
    void add(InInterval what, int interval, double value) { tally.add(place(what, interval), value); }
    void add(InZone what, int NZ, double value) { tally.add(place(what, NZ), value); }
    void add(Family family, int NP, int slot, int j, double value) { tally.add(place(family, NP, slot, j), value); }
    void add(Total what, double value) { tally.add(place(what), value); }
    void keep() { tally.keep(), ++histories; }
    void discard() { tally.discard(); }

private:
    static constexpr std::size_t totals = QOUT + 1, kinds = 4, atPlane = fluence + 1, inInterval = current + 1;
    std::size_t place(Total what) const { return what; }
    std::size_t place(InZone what, int NZ) const { return totals + 2 * std::size_t(NZ) + what; }
    std::size_t place(AtPlane what, int NP, int plane) const {
        return planes + (std::size_t(plane) * kinds + std::size_t(NP)) * atPlane + what;
    }
    std::size_t place(InInterval what, int interval) const {
        return intervals + std::size_t(interval) * inInterval + what;
    }
    std::size_t place(Family family, int NP, int slot, int j) const {
        return slots + (std::size_t(slot) * kinds + std::size_t(NP)) * slotSize + offset[family] + std::size_t(j);
    }
    Estimate result(std::size_t place) const;
    bool counts(const Transport &t) const { return task.NSTR == 0 || t.IR <= task.NSTR; }
    int behind(const Particle &p);
    void atDepth(const Transport &t, InInterval what, double value);
    void reach(const Transport &t, int plane, double at);
    void sentBack(const Transport &t);
    void toSlot(const Transport &t, int slot, double at);

    const BarrierTask &task;
    std::size_t planes, intervals, slots, slotSize = 0; // where each group begins
    std::array<std::size_t, RDD + 1> offset{};          // of a family in its slot
    PlaneGap gap;                                       // of the particle that was scored last
    struct { // what the last particle left in air, with its kind, energy and cosine
        int NP = -1;
        double E = 0, u = 0, dose = 0;
    } last;
    Tally tally;
};
