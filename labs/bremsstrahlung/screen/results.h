// The results of a BREMSSTRAHLUNG run on the screen.
#pragma once
#include "labs/bremsstrahlung/scoring.h"
#include "labs/shared/result_screen.h"

/// A spectrum as the screen shows it: of photons that go on or back, behind a barrier, in a direction.
Curve spectrum(const BremsstrahlungTask &task, const BremsstrahlungScores &scores, bool back, int barrier,
               int direction);

class BremsstrahlungResults : public ResultScreen {
public:
    BremsstrahlungResults(Workstation &w, ZonesView &view, BremsstrahlungTask &task, const BremsstrahlungScores &scores,
                          const Transport &t);

private:
    void drawGraph() const override;
    std::vector<const char *> types() const override;
    bool offersType(int type) const override;
    bool offersParticle(int NP) const override;
    bool choosing() const override { return graphs; }
    int slots() const override { return side().empty() ? 0 : int(side().ZSP.size()); }
    std::string slotCaption() const override { return "BARRIER " + std::to_string(shown().barrier + 1); }
    void nextSlot() override { ofSide[back()].barrier = (shown().barrier + 1) % slots(); }
    std::string angleCaption() const;

    GraphTitles spectrumTitles() const;

    /// The side whose spectra are shown, or will be next.
    bool back() const;
    const SpectrumSide &side() const { return back() ? task.backward : task.forward; }
    /// What is shown of it, from 0.
    struct Shown {
        int barrier = 0, direction = 0;
    };
    const Shown &shown() const { return ofSide[back()]; }

    const BremsstrahlungTask &task;
    const BremsstrahlungScores &scores;
    Shown ofSide[2]; // forward, backward
};
