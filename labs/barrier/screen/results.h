// The results of a BARRIER run on the screen.
#pragma once
#include "labs/barrier/scoring.h"
#include "labs/shared/result_screen.h"

class BarrierResults : public ResultScreen {
public:
    BarrierResults(Workstation &w, ZonesView &view, BarrierTask &task, const BarrierScores &scores, const Transport &t);

private:
    void drawGraph() const override;
    std::vector<const char *> types() const override;
    bool offersType(int type) const override;
    bool offersParticle(int kind) const override;
    int slots() const override { return task.slots(); }
    std::string slotCaption() const override;

    void alongDepth(Curve &curve, GraphTitles &titles) const;
    void behindBarrier(Curve &curve, GraphTitles &titles) const;

    const BarrierTask &task;
    const BarrierScores &scores;
};
