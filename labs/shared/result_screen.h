// The column of buttons left of the track view, as all labs with a task file have it: what they share stands here, and
// each lab adds its own in between.
#pragma once
#include "labs/shared/zones_view.h"
#include "shell/buttons.h"
#include <filesystem>
#include <utility>

struct RunWords;
struct Transport;
struct Workstation;

class ResultScreen {
public:
    /// `drawGraph` draws the result that is chosen, in place of the track view.
    ResultScreen(Workstation &w, Member lab, std::filesystem::path folder, ZonesView &view, RunWords &run,
                 const Transport &t, std::function<void()> drawGraph);

    // Each takes the next place in the column.
    void addView();       // "FIGURE" / "DATA"
    void addAuto();       // "MANUAL" / "AUTO"
    void addScales();     // "Y: Linear" / "Y:Log(b10)", and the same for X
    void addTracks();     // "Part. YES" / "Part. NO"
    void addProjection(); // "GEOM: XY" ...
    void addImage();
    /// A button of the lab's own; returns its number for `buttons`.
    std::size_t add(const std::string &label, std::function<void()> action);

    void refresh() const { // when another result is to be shown
        if (graphs) showGraph();
    }
    /// The histories whose tracks are drawn have ended.
    void tracksEnded();
    /// Whether the user has an empty view to be filled with tracks since this was asked last.
    bool freshView() { return std::exchange(fresh, false); }

    ButtonStrip buttons;
    bool graphs = false;    // NFIG_DAT: the graph is on, else the track view
    bool automatic = false; // NAUT_MAN: the graph follows the run
    Scale scaleX = Scale::linear, scaleY = Scale::linear;

private:
    bool running() const;
    void switchTracks();

    Workstation &w;
    Member lab;
    std::filesystem::path folder;
    ZonesView &view;
    RunWords &run;
    const Transport &t;
    std::function<void()> showGraph;
    std::size_t placed = 0, tracksButton = 0;
    bool tracks = true; // NTR_PART
    bool fresh = false;
};
