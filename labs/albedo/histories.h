// The histories of an ALBEDO run as the user sees them.
#pragma once

struct Albedo;

/// Runs histories for the task as it stands, until their number is reached or the user wants something else.
void ALB_ORV(Albedo &lab);
/// A Change that only looks at the spectra otherwise: no new calculation. False for any other.
bool changeLook(Albedo &lab, int code);
