// Electronic stopping power of protons: fits for the elements, a table file for those above uranium at low energies.
#pragma once
#include "constants/absorber.h"
#include <filesystem>
#include <map>

class Log;

/// Stopping cross-sections in 1e-15 eV cm2 per atom; the energy is in keV per atomic mass unit.
double PSTOP(int Z, double energy);  // Ziegler, Biersack and Littmark 1985; Z up to 92, below the limit of ELOSSPR
double PSTOP2(int Z, double energy); // Andersen and Ziegler 1977, continued to Z = 100

class ProtonStopping {
public:
    /// Reads dedx_p.tab if a substance needs it: a condensed one with an element above Z = 92.
    /// Throws LabStop if the file is missing, damaged, or lacks the element.
    ProtonStopping(const std::vector<Absorber> &absorbers, const std::filesystem::path &folder, Log &log);

    /// MeV cm2/g of one element in matter of density RO, and of a substance; T in MeV.
    double ELOSSPR(const Absorber::Atom &atom, double RO, double T) const;
    double loss(const Absorber &absorber, double T) const {
        double sum = 0;
        for (auto &a : absorber.atoms) sum += a.share * ELOSSPR(a, absorber.RO, T);
        return sum;
    }

private:
    std::vector<double> energies;
    std::map<int, std::vector<double>> heavy; // by Z, MeV cm2/g
};
