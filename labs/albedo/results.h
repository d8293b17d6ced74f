// The results on the screen: one graph, of the albedo against the barrier's thickness or of a reflected spectrum, and
// the buttons that choose it.
#pragma once
#include "labs/albedo/scoring.h"
#include "shell/graph.h"
#include <memory>

struct Albedo;

enum class ResultType { An, Ae, Ad, spectrum };

/// How the spectra are drawn.
struct SpectrumLook {
    bool lines = false; // more than 100 intervals: as levels, not as points
    Scale scaleY = Scale::linear;
};

/// The axes of the last graph. The vertical one stays while the values fit it.
struct GraphScales {
    AxisRange x{}, y{};
    int NP = -1;
    ResultType type = ResultType::An;
};

/// The albedo of a kind against thickness, for each substance of the barrier.
std::vector<Curve> albedoCurves(const AlbedoScores &scores, int NP, Quantity quantity);
/// The spectrum of a kind up to EMAX_SP_D of the task that is shown: from the whole barrier, and from its second
/// substance. Errors are known for 100 intervals; more are points, or `lines`.
std::vector<Curve> spectra(const AlbedoScores &scores, const AlbedoTask &shown, int NP, bool lines);

void ALB_GEOMR(Albedo &lab);
void addButtons(const std::shared_ptr<Albedo> &lab);
/// The button names the particles that are shown.
void showParticles(Albedo &lab, int NP);

/// Up to a thickness in mm, or an energy in MeV.
AxisRange axisTo(double last, int pixels);
/// For albedos, or spectra, up to `largest`.
AxisRange heightAxis(double largest, int pixels);
