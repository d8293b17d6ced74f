// The dialogs that set the source of the labs DEMO, BF and ALBEDO.
#pragma once
#include "sources/beam.h"

/// Where dialog 127 differs between the labs that show it.
struct SpectrumLab {
    std::string enterEnergy;   // prompt at the start
    std::string initialEnergy; // prompt after the kind was chosen
    std::string fromFile;      // where spectrum.dat lies
    double highest;            // MeV
    std::string tooHigh;
};
extern const SpectrumLab spectrumBF, spectrumALBEDO;

/// Dialog 124: the kind of the source's particles, NP0.
void CHOO_IST(BeamSource &source, Log &log);
/// "photons", "electrons" ... as dialogs and panels name the kinds.
std::string particleName(int NP);
/// "mono-energetic", "bremsstrahlung" ... by num_ist_e.
std::string spectrumName(int num_ist_e);

/// Dialog 127: the spectrum and its energy; loads it. spectrum.dat is read from the lab's folder.
void CHOO_FN_IST(BeamSource &source, const SpectrumLab &lab, const std::filesystem::path &labFolder, Log &log);

/// Dialog 153: a pencil beam with its angles, or a collimated beam.
void CHOO_ANGL(BeamSource &source, Log &log);

/// Ends the run with a message unless particles of this energy are followed: spectrum.dat may hold any.
void requireEnergy(double E0, double cutoff, double highest);
