// The PHANTOM window during and after the run: the track view or the dose pictures, and the buttons of both.
#pragma once
#include "labs/phantom/screen/dose_marks.h"
#include "labs/phantom/screen/menu.h"
#include "labs/phantom/screen/view.h"
#include "labs/phantom/steps.h"
#include "labs/shared/tracks_button.h"
#include "shell/workstation.h"
#include <chrono>

class PhantomResults {
public:
    /// `planes` are those of YX and YZ; none without a main detector.
    PhantomResults(Workstation &w, PhantomView &view, DosePlanes &planes, PhantomHistories &run, const Transport &t);
    PhantomResults(const PhantomResults &) = delete;

    ButtonStrip buttons;
    TracksButton tracks;
    bool graphs = false; // dose pictures are shown, else the tracks
    bool erase = false;  // each drawn history has the view for itself

    /// After a history: the pictures follow the run, and take a third of its time at most.
    void follow();
    /// Calculates and draws the doses anew if they are shown.
    void refresh() {
        if (graphs) calculate();
    }

private:
    std::size_t add(const BUTTON &button, const std::string &label, std::function<void()> action);
    void addTrackButtons();
    void addLayerButtons();
    void addDoseButtons();
    void addRegionButtons();
    void addRunButtons();
    void addSavingButtons();
    void addReliefButtons();
    /// A button on the right: two halves stand side by side.
    BUTTON place(int y, int face, int label1, int label2, int half = 0) const;
    std::size_t addForDoses(const BUTTON &button, const std::string &label, std::function<void()> action);

    void switchView();
    void switchSpace();
    void calculate(); // the doses of all histories so far, which are drawn then
    void drawDoses() const;
    void drawCaption() const;
    std::vector<int> colours() const;
    void changeLayer(std::size_t button, int by);
    void pick(int x, int y);
    void turnRelief();
    void saveShown();
    bool running() const { return w.run.runs(phantomMember); }
    DosePlane &plane() const { return planes[std::size_t(TYPE_2D)]; }
    ShownDoses shown() const { return {task, doses, plane()}; }

    Workstation &w;
    PhantomView &view;
    DosePlanes &planes;
    PhantomTask &task;
    PhantomDoses doses; // as they are shown; reports have theirs
    const Transport &t;
    const Corners &outer;

    int TYPE_2D = 0; // the plane that is shown, from 0
    DoseSettings settings;
    std::optional<PickedPoint> picked;
    bool automatic = true;
    std::int64_t N_auto = 10000, NIST_AUTO = 10000;
    using Clock = std::chrono::steady_clock;
    Clock::time_point free{}; // from when on the pictures may be drawn by themselves
    std::size_t spaceButton = 0;
};
