// Rest energies of the particles, MeV.
#pragma once

inline constexpr double electronMass = 0.51099892;
inline constexpr double muonMass = 105.658369;
inline constexpr double protonMass = 938.27203;
