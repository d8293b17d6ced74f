// The results of a BREMSSTRAHLUNG run: energies in the layers, what crosses the planes, and the photon spectra.
#pragma once
#include "labs/bremsstrahlung/estimators.h"
#include "physics/faults.h"
#include "scoring/depth_scores.h"

class BremsstrahlungScores : public DepthScores<BremsstrahlungScores, BremsstrahlungTask, 4> {
public:
    explicit BremsstrahlungScores(const BremsstrahlungTask &task);

    Estimators estimators;

    // --- what the histories call
    static constexpr FaultTitles faults{
        "* Сбой BREMSSTR_PHT * ФОТОНЫ * NIST=", "* Сбой BREMSSTR_ELP NIST=", "* Сбой BREMSSTR_PRT * ПРОТОНЫ * NIST="};
    static constexpr StoreDump dumped{55, 55, "(1P,9E11.4/8E11.4)"};
    static constexpr DiscardTitles discarded{"***** Сбой  ZARNE44***** NIST="};
    static constexpr const char *fullStore = "      ZAS_SN)     ВНИМАНИЕ! ";

    void flown(Transport &t, const Medium &medium) { BREMSSTR_DPR(t, medium); }
    /// A piece of path from t.particle to t.secondary. NZI and NZD, the planes and the barriers of the spectra that the
    /// particle has come to, follow it. It counts at a plane when it comes there for the first time. What goes "back"
    /// left through the front face, and counts at all planes that it had not reached.
    void BREMSSTR_DPR(Transport &t, const Medium &medium);
    /// A particle may start behind planes that its source or its ancestor has not been seen to reach.
    void placed(Particle &p) const;
    void keep();
    void discard();
};
