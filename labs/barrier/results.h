// The results of a BARRIER run on the screen: one graph at a time, chosen by the buttons beside the track view.
#pragma once
#include "labs/barrier/scoring.h"
#include "labs/shared/result_screen.h"

class BarrierResults {
public:
    BarrierResults(Workstation &w, ZonesView &view, BarrierTask &task, const BarrierScores &scores, const Transport &t);

    ResultScreen screen;

private:
    void ZRN2_GRDATA1() const;
    void alongDepth(Curve &curve, GraphTitles &titles) const;    // "INTEGER"
    void behindBarrier(Curve &curve, GraphTitles &titles) const; // "DIFFERENTIAL"

    void switchKind();
    void nextType();
    void nextParticle();
    void nextSlot();
    const char *typeCaption() const;
    std::string slotCaption() const;

    const ZonesView &view;
    const BarrierTask &task;
    const BarrierScores &scores;

    std::size_t kindButton = 0, typeButton = 0, particleButton = 0, slotButton = 0;
    bool differential = false;   // NINT_DIF
    int depthType = 0;           // NTIP_INT
    int barrierType = 0;         // NTIP_DIF - 1
    int NP = Particle::electron; // NPART_SH
    int slot = 0;                // NBAR_SH - 1
};
