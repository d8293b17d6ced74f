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

inline GraphTitles depthTitles(int graph, int NP) {
    const DepthGraph &type = depthGraphs[graph];
    return {"z, (cm)", type.y, graph == 0 ? type.title : std::string(type.title) + particleNames[NP]};
}
template <class Scores> Curve depthCurve(int graph, int NP, const std::vector<double> &ZRI, const Scores &scores) {
    if (graph == 0) return distribution(ZRI, [&](int i) { return scores.perLength(Scores::deposited, i); });
    Curve curve{.x = ZRI};
    for (std::size_t i = 0; i < ZRI.size(); ++i) plot(curve, scores.at(graph - 1, NP, int(i)));
    return curve;
}
