// The histories of a run as the user sees them.
#pragma once

struct Demo;

/// Runs histories until the planned number is done or the user wants something else, and writes the results.
void DEMO_ORV(Demo &lab);
