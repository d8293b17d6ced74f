// A task of the CONST lab: up to 25 substances and the energy limits of their constants. Energies in MeV.
#pragma once
#include <algorithm>
#include <string>
#include <vector>

struct Element {
    double Z;
    double A;     // atomic weight
    double share; // by weight, of its substance
};

inline constexpr double highestDensity = 30; // g/cm3: above it the number is in other units

struct Substance {
    std::string name; // as shown: "( water )"
    double RO;        // density, g/cm3
    std::vector<Element> elements;
    double EMIGS = 0; // lower energy of its angular and displacement tables

    /// The largest atomic number, 0 without elements.
    int ZMAX() const {
        double z = 0;
        for (auto &e : elements) z = std::max(z, e.Z);
        return int(z + 0.1);
    }
};

struct Task {
    std::vector<Substance> substances;
    double EMI = 0, EM = 0;        // energy grid of electrons, positrons and protons
    double EB = 0;                 // threshold of discrete ionisation
    double EBR = 0;                // threshold of discrete bremsstrahlung
    double EMAGS = 0;              // upper energy of the angular and displacement tables
    double EMI_MU = 0, EMA_MU = 0; // energy grid of muons
    double EBPAR_MU = 0;           // muon pair production: lower cut
};

/// EMAGS of a task whose energies go up to EM.
inline double highestAngularEnergy(double EM) { return std::min(50., 0.95 * EM); }
/// EMIGS of every substance, from its heaviest element, EMI and EMAGS.
void setLowestAngularEnergies(Task &);

/// What makes a complete substance impossible to calculate, as a message for the user; empty when all is well.
std::string faultOf(const Substance &);
/// What makes the task impossible to calculate, as a message for the user; empty when all is well.
std::string faultOf(const Task &);
