// The results of a FLUX run on the screen.
#pragma once
#include "labs/flux/screen/response_graph.h"
#include "labs/shared/result_screen.h"

/// What the screen shows, by the number of its type: along the depth, and in a layer (or of the albedo).
Curve alongDepth(const FluxTask &task, const FluxScores &scores, int type, int NP);
Curve inLayer(const FluxTask &task, const FluxScores &scores, int type, int NP, int slot);

class FluxResults : public ResultScreen {
public:
    FluxResults(Workstation &w, ZonesView &view, FluxTask &task, const FluxScores &scores, const Transport &t);

private:
    void drawGraph() const override;
    std::vector<const char *> types() const override;
    bool offersType(int type) const override;
    bool offersParticle(int kind) const override { return task.scores(kind); }
    bool choosing() const override { return graphs; }
    /// The response function always has its channels side by side.
    bool scaling(const Scale &scale) const override { return graphs && !(responseOn && &scale == &scaleX); }
    int slots() const override { return task.slots(); }
    std::string slotCaption() const override;
    void chosen() override;

    void addResponse(); // its buttons
    bool responseInView() const { return graphs && responseOn; }
    bool canShowResponse() const;
    void showChannel(int channel);
    GraphTitles titles() const;

    const FluxTask &task;
    const FluxScores &scores;
    const Transport &t;
    bool responseOn = false; // in place of the other results
    bool told = false;       // the log knows its frame
    ResponseGraph response;
};
