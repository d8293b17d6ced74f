// The particle that a history follows, and the record in which the stores keep it.
#pragma once
#include "constants/masses.h"
#include "physics/direction.h"

struct Particle : Direction { // WX, WY, WZ
    /// Values of NP. A deposit is energy that the source gives up on the spot: it is scored where it stands.
    enum Kind : int { photon, electron, positron, proton, deposit };

    int NP = photon;
    int NZ = 1;  // zone; behind a step also an exit: -1 front face, -2 back face, -3 outer radius
    int NZI = 0; // two interval indices whose meaning the lab sets
    int NZD = 0;
    double E = 0;               // kinetic energy, MeV
    double TF = 0;              // time of flight, ns
    double X = 0, Y = 0, Z = 0; // cm
    double Q = 1;               // statistical weight
    double A1 = 0;              // splitting mark
    double TAG1 = 0, TAG2 = 0, TAG3 = 0;
    double flown = 0; // way of a charged particle through the medium that it is in, g/cm2

    Direction &direction() { return *this; }
    const Direction &direction() const { return *this; }
};

inline constexpr double lightSpeed = 29.9792457; // cm/ns
inline constexpr double vacuumDensity = 1e-5;    // g/cm3; a thinner substance counts as vacuum
