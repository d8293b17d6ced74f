// Direction and place at the end of a step.
#pragma once
#include "physics/direction.h"

struct StepEnd {
    Direction direction;
    double X, Y, Z;  // from the start of the step, in the unit of its length
    double work = 0; // energy that an electric field gave the particle, MeV
};

/// The scattering of a whole step in one point of its path. It lies anywhere with equal chance; this gives the right
/// mean way ahead, the right mean square way aside, and ties the way aside to the new direction (random hinge,
/// Fernandez-Varea and others 1993).
struct Bend {
    double CA; // cosine of the turn
    Azimuth azimuth;
    double share; // of the path before it

    Direction turn(const Direction &w) const { return SDA(w, CA, azimuth); }
};
inline Bend drawBend(double CA, Random &random) {
    Azimuth azimuth = drawAzimuth(random);
    return {CA, azimuth, random.RANDD()};
}
