// What the user asks of a BF run, and the depths at which its buildup factors are calculated.
#pragma once
#include "physics/matter.h"
#include "physics/zones.h"
#include "sources/beam.h"
#include <array>
#include <vector>

/// One of the one or two substances that the radiation crosses.
struct BfSubstance {
    int NV;                                      // its number in the constants tables
    double STR = 0;                              // coefficient of photons of the source energy, 1/cm
    double L0PH = 0;                             // their mean free path, cm
    double DSP = 0;                              // thickness in mean free paths
    double DZ = 0;                               // thickness, cm
    int NSL = 0;                                 // layers into which it is cut
    double DZL() const { return DZ / NSL; }      // thickness of a layer, cm
    double DZL_DSP() const { return DSP / NSL; } // in mean free paths
};

struct BfTask {
    enum Geometry { barrier = 1, semiInfinite = 2 };
    static constexpr int mostLayers = 20;

    BeamSource source{};
    int LZ = 1; // number of substances
    std::array<BfSubstance, 2> substances{{{13}, {24}}};
    int NTGEOM = barrier;
    double Rmax = 0;  // radius of the barrier, cm
    double Rdet = 0;  // radius of the detector, cm
    int KDET = 0;     // 0: it covers the whole barrier
    double TOCHN = 1; // relative error of the buildup factors at which a calculation ends, %
    int MDG_MAX = 2;  // copies of a photon at one splitting, at most

    int NSL() const { return substances[0].NSL + (LZ == 2 ? substances[1].NSL : 0); }
    double DSP_SUM() const { return substances[0].DSP + (LZ == 2 ? substances[1].DSP : 0); }
    double thickness() const { return substances[0].DZ + (LZ == 2 ? substances[1].DZ : 0); } // cm

    /// Cosine of the pencil beam to the depth axis; the collimated source lies about that axis.
    double COS_SRC() const { return source.num_angl == BeamSource::pencil ? source.axis.WZ : 1; }
    /// The way to depth Z in mean free paths of photons with these coefficients (1/cm) in the two substances.
    double path(double Z, double first, double second) const {
        double DZ1 = LZ == 1 ? Z : std::min(Z, substances[0].DZ);
        return DZ1 * first + (Z - DZ1) * second;
    }
};

/// Radius from which on a barrier or a medium loses hardly a photon through its side, cm.
double wideRadius(const BfTask &task);

/// Mean free paths of the source's photons in the task's substances, and the thicknesses that are offered first.
void presetSubstances(BfTask &task, const Matter &matter);

/// A depth at which buildup factors are calculated: the back of a barrier of this thickness, or a plane in the medium.
struct BfDepth {
    double Z, DSP; // cm, mean free paths
    int substance; // 0 or 1: the one that ends or lies there
};
std::vector<BfDepth> depthsOf(const BfTask &task);

/// The barrier that ends at this depth; in the semi-infinite medium everything to three mean free paths
/// behind the last one, from where hardly a photon returns.
ZoneGrid zonesTo(const BfTask &task, const BfDepth &depth);
