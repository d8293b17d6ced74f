// The histories of an ALBEDO run as the user sees them.
#pragma once

struct Albedo;

/// Runs histories for the task as it stands, until their number is reached or the user wants something else.
void ALB_ORV(Albedo &lab);
/// Whether a Change only looks at the spectra otherwise. The histories meet it, and go on meanwhile.
bool changesLook(int code);
