// Which thickness brings the dose rate of a beam down to the permitted one: one solver for all shields.
//
// A nomogram gives for each thickness d the coefficient K(d) = C / dose rate behind it (at 1 m and 1 mA). The shield
// must reach K = C PP i W / (R^2 DMD). A beam that is known tells K of any thickness. Of others only the nomogram is:
// within it d is interpolated over ln K, beyond it tenth-value layers are added.
#pragma once
#include <functional>
#include <optional>
#include <vector>

struct NomogramRules {
    double C;                // 10 or 6: the dose rate in K's definition
    double leastKmax = 0;    // the nomogram serves at least up to this K, where it has it
    double asymptotic = 1e4; // attenuation from which a layer counts as asymptotic
};

struct Nomogram {
    /// Thicknesses (mm) with their K; the first point is the beam without a shield, and K <= 0 ends the table. `beam`
    /// gives K of any thickness, where it is known.
    Nomogram(const NomogramRules &rules, const std::vector<double> &thickness, const std::vector<double> &K,
             std::function<double(double)> beam = {});

    const NomogramRules rules;
    std::vector<double> X, K, k; // thickness, K, attenuation
    std::vector<double> lnK, lnk;
    std::vector<double> D2, D10;         // half- and tenth-value layer from each point on; 0: the table is too short
    double Kmin = 0, Kmax = 0, kmax = 0; // Kmax: from here on layers are added, if the beam is not known

    bool extended(double K) const { return !beam && K >= Kmax; }
    std::optional<double> thickness(double K) const;
    std::optional<double> tenthLayer(double k) const; // at this attenuation
    std::optional<double> first() const { return tenthLayer(1); }
    std::optional<double> asymptotic() const { return tenthLayer(rules.asymptotic); }

private:
    std::function<double(double)> beam;
};

/// What the shield is for.
struct ShieldTask {
    double PP = 1;      // output of the source over that of the standard one
    double Tp = 0;      // current, mA
    double W = 1;       // solid angle of the primary beam that is scattered, sr
    double R0 = 0;      // distance entered, m
    double DMD = 0;     // permitted dose rate, uSv/h
    bool grows = false; // the detector stands behind the shield and moves away with its thickness
};

struct Pass {
    double R, AK, KRATN;          // distance, m; K and attenuation that are needed there
    std::optional<double> d = {}; // thickness, mm; none: the tables do not give it
    bool extended = false;        // by tenth-value layers
    double table = 0;             // mm: the nomogram ended here, and the beam itself has told d
};

/// The passes of the calculation, the last one with the answer. None: no shield is needed.
std::vector<Pass> solveShield(const Nomogram &nomogram, const ShieldTask &task);
/// K and attenuation that the shield must reach at the distance R.
Pass need(const Nomogram &nomogram, const ShieldTask &task, double R);
