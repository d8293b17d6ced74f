// The results of a BARRIER run on the screen.
#pragma once
#include "labs/barrier/scoring.h"
#include "labs/shared/result_screen.h"

/// What the screen shows, by the number of its type: along the depth, and behind a barrier (or of the albedo).
Curve alongDepth(const BarrierTask &task, const BarrierScores &scores, int type, int NP);
Curve behindBarrier(const BarrierTask &task, const BarrierScores &scores, int type, int NP, int slot);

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

    GraphTitles titlesAlongDepth() const;
    GraphTitles titlesBehindBarrier() const;

    const BarrierTask &task;
    const BarrierScores &scores;
};
