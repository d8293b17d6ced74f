// The histories of an ALBEDO run as the user sees them.
#pragma once
#include "platform/files/stop.h"
#include <optional>

struct Albedo;

/// Runs histories for the task as it stands, until their number is reached or the user wants something else. What ends
/// them otherwise is to be thrown when the results are saved.
[[nodiscard]] std::optional<LabStop> ALB_ORV(Albedo &lab);
/// Whether a Change only looks at the spectra otherwise. The histories meet it, and go on meanwhile.
bool changesLook(int code);
