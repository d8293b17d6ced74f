// The menu commands of the PROTECT calculators.
#pragma once
#include "platform/template.h"

struct Workstation;

void BREMSS_START(Workstation &w);
void XRAYS_START(Workstation &w);
void G_START(Workstation &w);
void PROT_GEOMS(); // the picture of the three geometries
extern const std::vector<ui::Template> protectDialogs;
