// The source of the labs that set it in dialogs: a point that emits a pencil beam or a cone, of one energy or a
// spectrum.
#pragma once
#include "physics/particle.h"
#include "sources/distribution.h"
#include <filesystem>
#include <string>

class Log;

/// A primary particle with the weight that its spectrum gave it; the particle's Q holds this factor.
struct SourceParticle : Particle {
    double WIST = 1;
};

/// The words of the source, with the names that the dialogs, the logs and the labs use.
struct BeamSource {
    enum Spectrum { mono = 1, bremsstrahlung = 2, xrayTube = 3, file = 4 };
    enum Angles { pencil = 1, collimated = 2 };

    int NP0 = Particle::photon;
    int num_ist_e = mono;
    double E0 = 1; // MeV; of a built-in spectrum Emax, or the tube voltage in MV; of a file its last bound
    int NSW = 0;   // energies of a spectrum: 0 as they occur, else evenly, with a weight
    int num_angl = pencil;
    std::string tip_angl = "мононаправл"; // its name in panels and logs
    Direction axis{};                     // WX0, WY0, WZ0
    double UGLTET_IST = 0;                // polar angle of the pencil beam, degrees
    double UGLFI_IST = 0;                 // its azimuth
    double UGL_KOLL = 60;                 // half-angle of the collimated beam, degrees
    double COS_UGK = 0.5;                 // its cosine
    double X0 = 0, Y0 = 0, Z0 = 0;
    double Q0 = 1; // weight of every particle before that of the spectrum

    Distribution spectrum{};
    double meanEnergy = 0;      // of the spectrum, MeV
    double effectiveEnergy = 0; // of an X-ray tube, two thirds of its highest energy
};

/// One particle of energy E0; a collimated beam goes round the Z axis.
SourceParticle IST_ORV(const BeamSource &source, Random &random, Log &log);

/// One particle of the loaded spectrum; a collimated beam goes round the source's axis.
SourceParticle FN_IST(const BeamSource &source, Random &random, Log &log);

/// Loads the spectrum of num_ist_e for FN_IST: a built-in one by its key E0, or "spectrum.dat" of the lab's folder.
void loadSpectrum(BeamSource &source, const std::filesystem::path &labFolder, Log &log);

/// Whether a built-in spectrum has the key E0.
bool hasSpectrum(const BeamSource &source);
/// What can stand there instead: "75, 100, .. кВ".
std::string builtInSpectra(const BeamSource &source);

/// Unit vector of polar angle teta and azimuth fi, in degrees.
Direction directionOf(double teta, double fi);

/// Evenly within the cone about the axis whose half-angle has this cosine.
Direction drawInCone(const Direction &axis, double cosine, Random &random);

/// The particle in the log, as every source writes its first ones.
void logParticle(Log &log, const Particle &p, double cm = 1, const char *unit = "см"); // cm in a unit of length
