// The menu commands of the PROTECT calculators.
#pragma once
#include "platform/template.h"

struct Member;
struct Workstation;

void BREMSS_START(Workstation &w);
void XRAYS_START(Workstation &w);
void G_START(Workstation &w);
void VEMTRA_START(Workstation &w);
void PROT_GEOMS(); // the picture of the three geometries
extern const std::vector<ui::Template> protectDialogs;
extern const Member bremssMember, xraysMember, gMember, vemtraMember;
