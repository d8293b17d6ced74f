// Energy loss of muons by radiation, production of electron pairs and nuclear interaction. Energies in MeV.
#pragma once
#include "constants/collision_loss.h"

/// What the muon formulas need of a substance; the mean atomic number stands for all its elements.
struct MuonAbsorber {
    explicit MuonAbsorber(const Absorber &);
    double Z, A, Z13;            // mean atomic number and weight, cube root of Z
    double nucleus;              // D_n of the nuclear form factor
    double B, B1;                // radiation logarithms of nucleus and atomic electrons
    double brems, pair, nuclear; // cross-section per gram in units of the functions below
};

/// Differential cross-sections; E is the muon's total energy.
double WR1_MU(double photon, double E, const MuonAbsorber &); // bremsstrahlung, per MeV (Kelner, Kokoulin, Petrukhin)
double WP1_MU(double v, double E, const MuonAbsorber &);      // electron pairs; v = share of E (Kokoulin, Petrukhin)
double WNU1_MU(double v, double E, const MuonAbsorber &);     // nuclear interaction (Bezrukov, Bugaev)

struct MuonProcess {
    double events;      // cm2/g, above the cut
    double total, soft; // MeV cm2/g; soft: below the cut
};
/// All are 0 below the energy from which the process counts: 100, 1000 and 150 MeV.
struct MuonRadiation {
    MuonProcess brems{}, pair{}, nuclear{};
};
MuonRadiation muonRadiation(double T, double EBR, double EBPAR_MU, const MuonAbsorber &);
