// Interaction coefficients of photons, cm2/g. Between the points of the constants tables they follow powers of the
// energy (power_law.h).
#pragma once
#include "physics/transport.h"

/// Photoabsorption, Compton and pair coefficients at energy E, for the free path and the choice of the collision.
inline PhotonCoefficients SBG(double E, const Medium &medium) {
    const PhotonRow &row = medium.photon[std::size_t(medium.photonIndex(E))];
    double d = E - row.from;
    PhotonCoefficients k{row.SFO + row.SFOslope * d, row.SKOMP + row.SKOMPslope * d, row.SPAIR + row.SPAIRslope * d, 0};
    k.ST = k.SFO + k.SKOMP + k.SPAIR;
    return k;
}

enum class PhotonQuantity {
    photoabsorption = 1, // 0 above 100 MeV
    compton,
    pair,             // in both fields, 0 up to 0.2 MeV
    nuclearPair,      // in the field of the nucleus
    electronPair,     // in the field of an electron
    coherent,         // 0 above 100 MeV
    total,            // without coherent scattering
    totalCoherent,    // with it; above 100 MeV as total
    energyAbsorption, // above 100 MeV the value at 100 MeV
};

/// Any one coefficient of substance NB (1 to 25) at energy E.
double SBGK(const Constants &c, double E, int NB, PhotonQuantity K);
