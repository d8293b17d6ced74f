// The bremsstrahlung beam of the standard accelerator, from the tables of the install folder: 26 electron energies and
// 16 directions to the electron beam.
#pragma once
#include "labs/protect/solver.h"
#include <array>
#include <filesystem>

class Log;

enum BeamSide { forward = 1, backward = 2 }; // N_NAP: 0 to 90 and 90 to 180 degrees

struct StandardAccelerator {
    static constexpr std::size_t energies = 26, angles = 8, points = 70;
    using Outputs = std::array<std::array<double, angles>, energies>;

    std::array<double, energies> EO_TAB, DOPT_TAB; // MeV; cm of tungsten
    std::array<double, angles> U_B, U_N;           // degrees; backward ones as 180 minus the angle
    Outputs P_B, P_N;                              // uGy m2/(h mA)

    /// Reads cbr1p0st.dat and notes in the log what it holds.
    StandardAccelerator(const std::filesystem::path &folder, Log &log);

    double DOPT(double Eo) const;
    double output(double Eo, BeamSide direction, std::size_t angle) const;
    /// K(d) of the beam behind lead, iron or concrete (NB 1 to 3), from its c_br1_*.dat.
    Nomogram nomogram(const std::filesystem::path &folder, int NB, double Eo, BeamSide direction, std::size_t angle,
                      const NomogramRules &rules) const;

private:
    /// A value between those of the neighbouring energies; straight lines of the logarithms.
    template <class At> double between(double Eo, At at) const;
};
