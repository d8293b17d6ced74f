// The histories of a BF run as the user sees them.
#pragma once
#include "labs/bf/steps.h"

struct Bf;

/// Unscattered radiation at these depths, as accurate as the factors need it. False when the user has stopped it; where
/// there is none, the run ends.
bool findUnscattered(Bf &lab, std::span<BfResult> depths);
/// Runs histories until the buildup factors at these depths are known well enough, or the user wants to go on.
void FN_ORV(Bf &lab, std::span<BfResult> depths, Transport &t);
