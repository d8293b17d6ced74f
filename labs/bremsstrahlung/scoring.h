// The results of a BREMSSTRAHLUNG run: energies in the layers, what crosses the planes, and the photon spectra.
#pragma once
#include "labs/bremsstrahlung/estimators.h"
#include "physics/faults.h"
#include "physics/tally.h"
#include "scoring/planes.h"

class BremsstrahlungScores {
public:
    explicit BremsstrahlungScores(const BremsstrahlungTask &task);

    /// At the planes ZRI, for each kind of particle, where it comes for the first time. What is "back" left through the
    /// front face, and counts at all planes that it had not reached.
    enum AtPlane { number, energy, numberBack, energyBack };
    /// Sums without an error.
    enum Total {
        WNS,      // weight of the source particles
        ESRC_SUM, // their energy, MeV
        EBACK_PH, // left through the front face: photons
        EFWD_PH,  // through the back face
        ESIDE_PH, // through the side
        EBACK_EP, // electrons and positrons
        EFWD_EP,
        ESIDE_EP,
        EBACK_PR, // protons
        EFWD_PR,
        ESIDE_PR,
        ESTOPG // photons that ended below their cut-off or the weight floor
    };

    // Results per source particle (or decay), of a plane, of the interval behind it, of a layer.
    Estimate at(AtPlane what, int NP, int plane) const { return result(place(what, NP, plane)); }
    Estimate deposited(int interval) const { return result(intervals + std::size_t(interval)); }
    Estimate layer(int NZ) const { return result(totals + std::size_t(NZ)); }
    double sum(Total what) const { return tally.sum(what); }

    /// What the results are divided by: histories, or the weight of the source particles if their energy has one.
    double norm() const { return task.source->NSW > 0 ? sum(WNS) : double(histories); }
    std::int64_t histories = 0;
    Estimators estimators;

    // --- what the histories call
    static constexpr FaultTitles faults{
        "* Сбой BREMSSTR_PHT * ФОТОНЫ * NIST=", "* Сбой BREMSSTR_ELP NIST=", "* Сбой BREMSSTR_PRT * ПРОТОНЫ * NIST="};
    static constexpr const char *discarded = "***** Сбой  ZARNE44***** NIST=",
                                *fullStore = "      ZAS_SN)     ВНИМАНИЕ! ";

    void emitted(const Particle &p, double weight) { tally.add(WNS, weight), tally.add(ESRC_SUM, p.E * p.Q); }
    void flown(Transport &t, const Medium &medium) { BREMSSTR_DPR(t, medium); }
    /// A piece of path from t.particle to t.secondary. NZI and NZD, the planes and the barriers of the spectra that the
    /// particle has come to, follow it.
    void BREMSSTR_DPR(Transport &t, const Medium &medium);
    /// Energy times weight that stays at the particle's position.
    void deposit(const Transport &t, double energy);
    void rest(const Transport &, double) {} // charges are not scored
    /// A particle may start behind planes that its source or its ancestor has not been seen to reach.
    void placed(Particle &p) const;
    void stopped(const Transport &t, const Particle &p);
    void left(const Transport &t);
    void keep();
    void discard();

private:
    static constexpr std::size_t totals = ESTOPG + 1, kinds = 4, atPlane = energyBack + 1;
    std::size_t place(AtPlane what, int NP, int plane) const {
        return planes + (std::size_t(plane) * kinds + std::size_t(NP)) * atPlane + what;
    }
    Estimate result(std::size_t place) const { return {tally.mean(place, norm()), tally.error(place, norm())}; }
    int behind(const Particle &p);

    const BremsstrahlungTask &task;
    std::size_t planes, intervals; // where these groups begin
    PlaneGap gap;                  // of the particle that was scored last
    Tally tally;
};
