// Photon beams with built-in spectra, and what of them is left behind a shield. Dose rates are at 1 m for 1 mA of
// electrons, in uGy m2/(h mA).
#pragma once
#include "labs/protect/solver.h"
#include <array>

struct ShieldMaterial {
    const char *txt1; // in the names of result files
    const char *name;
    const char *ofName; // genitive
    const char *heading;
    double density; // g/cm3
};
extern const std::array<ShieldMaterial, 3> shieldMaterials; // by NB - 1: lead, iron, concrete

class Log;
/// The tables behind a nomogram, for those who want to check it.
void logShieldTables(Log &log, int NB);

struct PhotonSpectrum {
    std::vector<double> bounds;   // MeV
    std::vector<double> photons;  // in each interval, per sr and electron
    double air = 0;               // cm of air on the way
    bool layerCorrection = false; // the buildup factors hold for an unlimited medium
};
/// X-ray tubes by NSP (1 .. 11): the beam itself, or what 1 sr of it scatters.
PhotonSpectrum tubeSpectrum(int NSP, bool scattered);
/// The same of a tube with less than the standard output (PP of it), scaled up to the standard one. What is missing are
/// soft photons that stay in a filter; a shield stops these anyway, so the rest must not be taken for weaker than it
/// is. The filter is of iron, which hardens as copper does; behind aluminium up to a fifth less dose passes the shield.
PhotonSpectrum filteredTube(int NSP, bool scattered, double PP);
/// Bremsstrahlung of the standard accelerators (1 .. 23) that is scattered from 1 sr of their beam.
PhotonSpectrum scatteredBremsstrahlung(int number);

double airDoseRate(const PhotonSpectrum &spectrum); // without a shield

struct BehindShield {
    double dose;       // in tissue
    double meanEnergy; // of the photons that come through without a collision, MeV
};
BehindShield behindShield(const PhotonSpectrum &spectrum, int NB, double thickness); // mm

struct BeamNomogram {
    std::vector<BehindShield> behind;
    Nomogram nomogram;
};
/// `axis` has a column of thicknesses for each material.
BeamNomogram beamNomogram(const PhotonSpectrum &spectrum, int NB, const double (&axis)[70][3],
                          const NomogramRules &rules);
