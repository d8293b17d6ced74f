// What a BF run writes into fn_res.txt.
#pragma once
#include "labs/bf/unscattered.h"

/// The factors at these depths, and what they are made of. NIST: histories of the semi-infinite medium.
void reportFactors(const BfTask &task, std::span<const BfResult> done, std::int64_t NIST, Log &log);

/// Why the unscattered radiation is missing at a depth, with the results of the depths before it.
void reportMissing(const BfTask &task, Unscattered::Trouble trouble, const BfDepth &depth,
                   std::span<const BfResult> done, Log &log);
/// The same in a message box; empty for what needs none.
std::string missingText(const BfTask &task, Unscattered::Trouble trouble);
