// Graphs along the depth of a barrier or target: the same in the labs that count the particles behind each plane.
#pragma once
#include "labs/shared/result_screen.h"

struct DepthGraph {
    const char *caption, *y, *title;
};
/// The first one, energy deposition, lies between the planes; the others are what all labs score at them, in that
/// order.
inline constexpr DepthGraph depthGraphs[] = {{"dE/dz", "dE/dz,(MeV/cm)", "Energy deposition"},
                                             {"N(z)", "N(z)", "Transmission for number "},
                                             {"E(z)", "E(z),(MeV)", "Transmission for energy "},
                                             {"Nref(z)", "Nref(z)", "Reflection for number "},
                                             {"Eref(z)", "Eref(z),(MeV)", "Reflection for energy "}};
inline constexpr const char *particleNames[] = {"photons", "electrons", "positrons", "protons"};

template <class Scores> void plotAlongDepth(int graph, int NP, const std::vector<double> &ZRI, const Scores &scores,
                                            Curve &curve, GraphTitles &titles) {
    const DepthGraph &type = depthGraphs[graph];
    titles = {"z, (cm)", type.y, type.title};
    curve.x = ZRI;
    if (graph == 0) {
        curve.bins = true;
        for (std::size_t i = 0; i + 1 < ZRI.size(); ++i) plot(curve, scores.perLength(Scores::deposited, int(i)));
        return;
    }
    titles.title += particleNames[NP];
    for (std::size_t i = 0; i < ZRI.size(); ++i) plot(curve, scores.at(graph - 1, NP, int(i)));
}
