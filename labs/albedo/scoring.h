// What comes back out of the front face: the albedo of 20 barriers of growing thickness in one run, and the spectra.
//
// A particle that went no deeper than between planes k - 1 and k would have come back out of every barrier that is at
// least k planes thick. So it counts for all those thicknesses. What comes back of other kinds than the source's is the
// quasi-albedo of that kind.
#pragma once
#include "labs/albedo/task.h"
#include "physics/tally.h"
#include "physics/energy_table.h"
#include "scoring/estimate.h"

/// Energy that a particle leaves per cm of air in front of the barrier, MeV/cm.
class DoseInFront {
public:
    explicit DoseInFront(const Matter &matter);
    double operator()(const Particle &p) const;

private:
    std::array<EnergyTable, 3> stopping; // electrons, positrons, protons; cm2/g MeV
};

class AlbedoScores {
public:
    AlbedoScores(const AlbedoTask &task, const Matter &matter);

    const AlbedoTask task; // as it was when the histories began
    const std::vector<double> ZRI;
    const Bins E_SPK;
    std::int64_t NIST = 0; // histories so far

    // --- what the histories tell
    void emitted(const Particle &p) { E0 = p.E * p.Q, tally.add(incidentDose(), dose(p) * p.Q); } // ALB_DPR(1)
    void deeper(Particle &p, double Z) const {                                                    // ALB_DPR(2)
        while (p.NZI < AlbedoTask::NZRI && ZRI[std::size_t(p.NZI)] <= Z) ++p.NZI;
    }
    void reflected(const Particle &p); // ALB_DPR(3)
    void keep() { tally.keep(), SUM_E0 += E0, ++NIST; }
    void discard() { tally.discard(); }

    // --- results
    /// Of kind NP for thickness k, counted from 0: shares of what the source sends in.
    Estimate albedo(int NP, Quantity quantity, int k) const;
    bool has(int NP) const { return tally.sum(place(NP, byNumber, AlbedoTask::NZRI - 1)) > 0; }
    /// N(E) in interval j, 1/MeV: of the whole barrier, or of what had reached its second substance.
    enum Depth { whole, second };
    Estimate spectrum(Depth depth, int NP, int j) const;
    double meanEnergy(int NP) const;                                            // of all that came back, MeV
    double D0_MEAN() const { return tally.mean(incidentDose(), double(NIST)); } // MeV/cm

private:
    static std::size_t place(int NP, int quantity, int k) {
        return std::size_t((3 * NP + quantity) * AlbedoTask::NZRI + k);
    }
    std::size_t place(Depth depth, int NP, int j) const {
        return place(4, byNumber, 0) + std::size_t((4 * depth + NP) * task.IN_SPK + j);
    }
    std::size_t incidentDose() const { // behind the spectra
        return place(4, byNumber, 0) + std::size_t(4 * task.LZ * task.IN_SPK);
    }
    Estimate mean(std::size_t place) const {
        return {tally.mean(place, double(NIST)), tally.mildError(place, double(NIST))};
    }

    DoseInFront dose;
    Tally tally;
    double E0 = 0; // of this history's source particle
    double SUM_E0 = 0;
};
