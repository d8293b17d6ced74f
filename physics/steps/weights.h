// Weighted methods: they give the same means as nature with other errors.
#pragma once
#include <vector>

/// What a task asks of them, with the names of the task files. Directions: 0 none, 1 forward, 2 backward, 3 all.
struct WeightOptions {
    int MDG = 0, NMDG = 1;          // copies of a photon when it is split, and its direction
    double EMDG = 1e7, ZRM_G = 1e6; // from this energy (MeV) and depth (cm) on
    int MDE = 0, NMDE = 1;          // the same for electrons and positrons
    double EMDE = 1e7, ZRM_E = 1e6;
    int NFOT = 0;                   // directions in which photoabsorption happens by weight
    int NTORM = 0;                  // directions in which bremsstrahlung does
    double ETORM = 1e6, WR_MAX = 1; // above this energy, and with so many photons in place of one
    int NANNIH = 0;                 // annihilation in flight: 0 as in nature, 1 by weight, 2 without its photons
    int NOAN = 0, IZ_NOAN = 0;      // above 0: the free path of photons is stretched in this layer
    double A_NOAN = 0;              // by which share of the coefficient, at most 0.9
    std::vector<char> NPRZ;         // layers with forced collisions, from 1; empty without any
    std::vector<char> NZPR;         // zones in which the energy of photons is absorbed along their path, from 1
};
