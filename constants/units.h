// What the units of tasks and results are in those of the calculation: cm, g, MeV, radians.
#pragma once
#include <numbers>

inline constexpr double mm = 0.1; // cm
inline constexpr double degree = std::numbers::pi / 180;
inline constexpr double joulePerMeV = 1.6e-13;
inline constexpr double grayPerMeV = 1.6e-10;       // in one gram
inline constexpr double elementaryCharge = 1.6e-19; // coulombs
inline constexpr double nanoampere = 1.6e-10;       // of one charge a second
