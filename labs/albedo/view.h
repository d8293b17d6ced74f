// The picture of the barrier on the left, and the places of everything in the window.
#pragma once

struct Albedo;

void layOut(Albedo &lab);
/// The barrier of this task, without tracks.
void ALB_GEOMB(Albedo &lab);
