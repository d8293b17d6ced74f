// Tables for physicists, written as text files into a folder. No lab reads them.
#pragma once
#include <filesystem>

/// w_annihil.txt: energy distribution of the photons of two-photon annihilation in flight.
void W_ANNIHIL(const std::filesystem::path &folder);

/// f_moliere.tab: Moliere's distribution of the scattering angle, cumulative and inverse.
void F_MOLIERE(const std::filesystem::path &folder);

/// Shortest and longest steps of electrons for which Moliere's distribution holds.
void moliereSteps(const std::filesystem::path &file);
