// The buildup factors on the screen: as a table, or as a graph against depth.
#pragma once
#include "labs/bf/scoring.h"
#include "shell/graph.h"

struct Bf;

void FN_GEOMR(const Bf &lab);

/// The factors against depth, by quantity.
std::array<Curve, 3> factorCurves(std::span<const BfResult> results);

/// The axes of the graph: for a shield of DSP mean free paths, and for factors up to `largest`.
AxisRange depthAxis(double DSP, int pixels);
AxisRange factorAxis(double largest, int pixels);
