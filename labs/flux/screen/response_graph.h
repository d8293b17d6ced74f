// The response function on the screen: counts by channel, the curve that the detector shows, and one channel in
// numbers.
#pragma once
#include "labs/flux/scoring.h"
#include "shell/graph.h"

class ResponseGraph {
public:
    /// In the frame of the result graphs.
    ResponseGraph(const FluxTask &task, const FluxScores &scores, const GraphFrame &frame);

    void draw(Scale scaleY) const; // ZRN5_GRDRF1
    /// Its frame in the window and its range, into the log.
    void tell(Log &log) const;
    /// The channel whose bar lies at this place of the window; 0 for none.
    int channelAt(int x, int y) const;

    int RF_CHANNEL;      // the one in numbers
    bool points = false; // dashes in place of bars
    bool errors = false;
    bool shown = false; // the curve of the detector, too
    double Comp_Inc;

private:
    void axisX() const;
    void curves(const std::vector<double> &RESF_1, const AxisRange &y) const;
    void table(const std::vector<double> &RESF_1) const;

    const ResponseTask &task;
    const FluxScores &scores;
    GraphFrame frame;
    int interval = 0, ticks = 0; // of the axis, in channels
    double most = 0;             // keV, where it ends
};
