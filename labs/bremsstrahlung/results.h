// The results of a BREMSSTRAHLUNG run on the screen.
#pragma once
#include "labs/bremsstrahlung/scoring.h"
#include "labs/shared/result_screen.h"

class BremsstrahlungResults : public ResultScreen {
public:
    BremsstrahlungResults(Workstation &w, ZonesView &view, BremsstrahlungTask &task, const BremsstrahlungScores &scores,
                          const Transport &t);

private:
    void drawGraph() const override; // BREMSSTR_GRDATA1
    std::vector<const char *> types() const override;
    bool offersType(int type) const override;
    bool offersParticle(int NP) const override;
    bool choosing() const override { return graphs; }
    int slots() const override { return int(barriers().size()); }
    std::string slotCaption() const override { return "BARRIER " + std::to_string(barrier() + 1); }
    std::string angleCaption() const; // TET_CAPTION

    void spectrum(Curve &curve, GraphTitles &titles) const;

    /// The side whose spectra are shown, or will be first.
    bool back() const;
    const SpectrumSide &side() const { return back() ? task.backward : task.forward; }
    const std::vector<double> &barriers() const;
    int barrier() const { return std::min(slot, std::max(0, slots() - 1)); }

    const BremsstrahlungTask &task;
    const BremsstrahlungScores &scores;
    std::size_t angle[2]{}; // TETB_SHOWN, TETN_SHOWN
};
