// Data of the elements, energies in MeV. The calculation of the constants and the transport read the same.
#pragma once

struct ElementData {
    const char *name; // as the labs show it, at most 11 characters
    double A;         // atomic weight
    double RO;        // density, g/cm3
};

/// Z from 1 to 100.
const ElementData &elementData(int Z);

inline constexpr int firstShellZ = 11;

/// Inner shells of an element. An energy is 0 where the element has no such line.
struct ElementShells {
    double EK, EL1, EL2, EL3; // binding energies
    double EKa, EKb;          // mean K-alpha and K-beta lines
    double EKb1, EKb2;
    double EgL;      // photon of the L fluorescence
    double KS;       // share of the photoabsorption above the K edge that takes place in the K shell
    double wK, wL;   // fluorescence yields
    double IKa, IKb; // intensities of the K-alpha and K-beta lines, K-alpha1 = 100
    double EKa1() const { return EK - EL3; }
    double EKa2() const { return EK - EL2; }
    double alphaShare() const { return IKa / (IKa + IKb); }
};

/// Z from 11 to 100.
const ElementShells &elementShells(int Z);
