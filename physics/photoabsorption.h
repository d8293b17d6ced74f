// Photoabsorption in an atom of a substance and the relaxation of the atom: photoelectron, K and L X-rays, Auger
// electron. What these don't carry away stays on the spot.
#pragma once
#include "constants/elements.h"
#include "physics/energy_table.h"

struct Constants;
struct Medium;
struct Transport;

/// An element of a substance as photoabsorption needs it.
struct AbsorbingElement {
    AbsorbingElement(int Z, double A, double share);

    /// Photoabsorption cross-section up to 100 MeV, barn per atom.
    EnergyTable SF1;
    /// The element's share of the substance's coefficient, cm2/g.
    double coefficient(double E) const;

    int Z;
    double A, share;
    const ElementShells *shells; // none up to neon
};

/// All that a photon of energy E sets free, MeV.
struct Photoabsorption {
    double Ee = 0;       // photoelectron
    double EKX = 0;      // K X-ray, 0 if there is none
    double ELX = 0;      // one of the N L X-rays
    double EAUG = 0;     // K Auger electron
    double CP = 0.99999; // polar cosine of the photoelectron
    double EDEP = 0;     // left on the spot
    int N = 0;           // L X-rays: 0, 1 or 2
};

/// Needs t.photon at energy E. The photoelectron gets a direction only if it is above t.EEL (Sauter).
Photoabsorption PFE(Transport &t, double E, const Medium &medium);
