// What is drawn over the dose pictures: regions and the focal point; and the user moves them before the run.
#pragma once
#include "labs/phantom/screen/dose_panel.h"
#include "shell/window.h"

/// The regions that meet the shown layer, each in its colour; on the map with their numbers.
void PHAN_AREA(const PhantomTask &task, const DosePlane &plane, std::span<const int> colours);
/// The focal point, in its layer.
void PHAN_FOCDOSE(const PhantomTask &task, const DosePlane &plane);
/// The point that the user has picked, and the rectangle around it.
void drawPicked(const DosePlane &plane, const PickedPoint &picked, const DoseSettings &settings);

/// Where more cells than pixels would lie side by side, the user may have fewer of them.
void PHAN_INTXY(PhantomTask &task, const DosePlanes &planes, const LabWindow &window, Log &log);
/// The user shifts all regions together, with the focal point and, under a rotating beam, the isocentre.
void PHAN_AREAMOVE(PhantomTask &task, const DosePlane &plane, const Corners &outer, const LabWindow &window, Log &log);
