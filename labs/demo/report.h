// The results of a run: the panel that is kept up to date, and the text in the lab's log.
#pragma once
#include "labs/demo/steps.h"
#include "shell/window.h"

/// A value of the panel, and where it begins.
struct DemoValue {
    int x;
    std::string text;
};
/// Tn, Te, An, Ae, both doses, and the radius of the discs that these are means over.
std::vector<DemoValue> panelValues(const DemoTask &task, const DemoScores &scores, std::int64_t NIST);

/// An empty panel, and the values in it.
void resultPanel(const LabWindow &window);
void DEMO_OK_RES(const DemoTask &task, const DemoScores &scores, std::int64_t NIST);

/// The end of a run in the log: what was lost, the results, and what the last histories left in the stores.
void reportRun(const DemoHistories &run, const Transport &t);
