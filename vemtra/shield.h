// Thickness of a shield against a point isotropic source of photons, from universal tables.
#pragma once

enum Material { Water, Concrete, Iron, Lead, Tungsten, Uranium };
inline constexpr int materials = 6;

struct Shield {
    enum Verdict {
        Thickness,     // d protects
        NotNeeded,     // the dose need not fall
        NoAttenuation, // K is no factor: 0 or below
        EnergyOutside  // the material's table has no such energy
    } verdict;
    double d = 0; // cm
};

/// The shield behind which the dose is K times lower, for photons of E MeV. Barrier geometry: the shield is a plane
/// wall, not an unlimited medium; tungsten and uranium have no correction for it.
Shield CalcShield(int material, bool barrier, double E, double K);

struct EnergyRange {
    double from, to; // MeV
};
EnergyRange tableEnergies(int material);
