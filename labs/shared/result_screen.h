// The results of a lab with a task file on the screen: one graph at a time in place of the track view, and the column
// of buttons beside it. A lab derives its results from it, says what it offers and draws the graph; it puts buttons of
// its own between the common ones.
#pragma once
#include "labs/shared/tracks_button.h"
#include "labs/shared/zones_view.h"
#include "scoring/estimate.h"
#include "shell/buttons.h"
#include <filesystem>

struct Workstation;

inline void plot(Curve &curve, Estimate next) {
    curve.y.push_back(next.value);
    curve.error.push_back(next.error);
}
/// A curve over the intervals between these bounds: value(j) in each of them.
template <class Bounds, class Value> Curve distribution(const Bounds &bounds, Value value) {
    Curve curve{.x = {bounds.begin(), bounds.end()}, .bins = true};
    for (int j = 0; j + 1 < int(curve.x.size()); ++j) plot(curve, value(j));
    return curve;
}

/// How a button in the column looks.
struct ButtonLook {
    int face = 191, label1 = 9, label2 = 12;
    int x = 20, width = 100; // one further right stands beside the one before it
};

class ResultScreen {
public:
    ResultScreen(const ResultScreen &) = delete;
    virtual ~ResultScreen() = default;

    /// Draws the graph anew if it is on.
    void refresh() const {
        if (graphs) drawGraph();
    }
    /// The same if it follows the run.
    void follow() const {
        if (automatic) refresh();
    }

    ButtonStrip buttons;
    TracksButton tracks;
    bool graphs = false;    // the graph is on, else the track view
    bool automatic = false; // the graph follows the run

protected:
    ResultScreen(Workstation &w, const Member &lab, std::filesystem::path folder, ZonesView &view, RunWords &run,
                 const Transport &t);

    // --- what the lab says of its results
    virtual void drawGraph() const = 0;
    /// Captions of the types of results: those along the depth ("INTEGER") or behind a plane or layer ("DIFFERENTIAL").
    virtual std::vector<const char *> types() const = 0;
    virtual bool offersType(int) const { return true; }
    virtual bool offersParticle(int NP) const = 0;
    /// Whether the user may choose among them now.
    virtual bool choosing() const { return true; }
    /// Whether the user may change a scale now.
    virtual bool scaling(const Scale &) const { return true; }
    virtual int slots() const = 0;               // planes or layers with differential results
    virtual std::string slotCaption() const = 0; // of the one that is shown
    virtual void nextSlot() { slot = (slot + 1) % slots(); }

    // --- the buttons; each takes the next place in the column
    void addView();       // "FIGURE" / "DATA"
    void addKind();       // "INTEGER" / "DIFFERENTIAL"
    void addType();       // "dE/dz" ...
    void addParticle();   // "ELECTRONS" ...
    void addSlot();       // "BARRIER 1" ...
    void addAuto();       // "MANUAL" / "AUTO"
    void addScales();     // "Y: Linear" / "Y:Log(b10)", and the same for X
    void addTracks();     // "Part. YES" / "Part. NO"
    void addProjection(); // "GEOM: XY" ...
    void addImage(const ButtonLook &look = {});
    /// A button of the lab's own; returns its number for `buttons`.
    std::size_t add(const std::string &label, std::function<void()> action, const ButtonLook &look = {});
    /// The same, with a label that follows what is shown. Its action ends with `chosen`.
    void addChoice(std::function<std::string()> label, std::function<void(std::size_t button)> action);
    /// After another choice: the buttons that it changes, and the graph.
    virtual void chosen();

    /// Gives a distribution its colours.
    void colour(Curve &distribution) const;

    int typeShown() const { return typeShown(differential); } // its number in types()
    int typeShown(bool differential) const { return chosenType[differential]; }
    bool differential = false;
    int NP = Particle::electron;
    int slot = 0;
    Scale scaleX = Scale::linear, scaleY = Scale::linear;
    ZonesView &view;

private:
    bool running() const;

    Workstation &w;
    const Member &lab;
    std::filesystem::path folder;
    int chosenType[2]{};
    int row = -1;                                                              // of the last button
    std::vector<std::pair<std::size_t, std::function<std::string()>>> choices; // buttons with their labels
};
