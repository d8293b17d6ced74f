// How many photoabsorptions and Compton scatterings the photons of a spectrum have in 1 cm of an element.
#pragma once
#include "constants/tables.h"
#include <array>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

class Log;
class RecordReader;

/// Photons per MeV between bounds in MeV.
struct PhotonHistogram {
    std::string description;
    std::vector<double> E, S; // one bound more than values
};
PhotonHistogram readHistogram(RecordReader &file);

/// Distributions over the energy: all interactions, and those in the K shell.
enum InteractionSum { SS_F, SS_C, SS_T, SS_FK, SS_CK, SS_TK }; // photoabsorption, Compton scattering, both
struct Distributions {
    std::vector<double> E;
    std::array<std::vector<double>, 6> SS; // by InteractionSum
};

/// An element with cross-sections of its own: the constants of the labs stay as they are.
class PhotonTarget {
public:
    PhotonTarget(int Z, const std::filesystem::path &tables, Log &log);

    /// In the middle of each interval, 1/(MeV cm). What lies below the threshold has no part in the K shell.
    Distributions differential(const PhotonHistogram &spectrum, double threshold) const;
    /// From the lowest energy (K shell: from the threshold) up to each bound, 1/cm.
    Distributions integral(const PhotonHistogram &spectrum, double threshold) const;

    const int Z;
    const double EK; // binding energy of the K shell, MeV; 0 below sodium
    const double CF; // all photoabsorptions over those in the K shell
    const std::unique_ptr<Constants> constants;

private:
    double photoabsorption(double E) const; // 1/cm
    double compton(double E) const;
};
