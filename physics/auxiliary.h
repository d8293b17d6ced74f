// Routines around the transport that no step needs: parts of a step by themselves, muons, a sum over elements, a
// comparison of distributions.
#pragma once
#include "physics/fields.h"
#include "physics/multiple_scattering.h"
#include "physics/proton_collisions.h"
#include "physics/transport.h"
#include <cstdint>
#include <optional>
#include <span>

/// Where the next hard collision of a charged particle happens, lengths in g/cm2.
struct HardPath {
    double R1;  // residual range before it
    double S;   // path to it
    double EKS; // energy there, MeV
};
HardPath RPR(const Matter &matter, int NP, double E, int NB, Random &random);
/// The same for a muon. Its tables are those of a calculation: constants files are read without them.
HardPath RPRMU(const Constants &constants, double E, int NB, Random &random);

/// The longest step of the current electron or positron as a share of its range.
double SKK_E(Transport &t, int NB);

/// Deflection on a long step in substance NB by the tables of Goudsmit and Saunderson; `mean` is that of 1 - cos theta.
inline double GOSAE(const Medium &medium, double E, double mean, Random &random) {
    return GOSA(medium.electron, E, mean, random);
}
inline double GOSAP(const Medium &medium, double E, double mean, Random &random) {
    return GOSA(medium.positron, E, mean, random);
}

/// Muons scatter and knock on electrons as protons do.
inline double ANGMMU(const Medium &medium, double E, double S, Random &random) {
    return ANGMP(medium.proton, E, S, random, muonMass);
}
inline KnockOn IONMU(double E, double EB, Random &random) { return IONP(E, EB, random, muonMass); }

/// The direction w after a turn by the cosine CA to any side.
inline Direction SDA1(const Direction &w, double CA, Random &random) { return SDA(w, CA, drawAzimuth(random)); }
/// Where a path of S1 cm ends that turns the particle by the cosine CA. The direction stays that of the start.
inline StepEnd RTES1(const Particle &p, double S1, double CA, Random &random) {
    StepEnd end = RTES(NoField{}, p.NP, p, p.E, p.E, S1, drawBend(CA, random));
    end.direction = p;
    return end;
}
/// By how much such a path falls short ahead, as a share of it; turn and shortening in the same unit of 1 - cos theta.
inline double ZDISP(double turn, Random &random) { return turn * random.RANDD(); }

/// Normally distributed deflection after x g/cm2 (above 0) of a substance with mean atomic number Z.
double KRP(double Z, double x, Random &random);

/// Photoabsorption coefficient of element slots `first` to `last` (from 1) at energy E above 0.2 MeV, cm2/g, by closed
/// formulas: up to 6 % off where it matters.
double photoabsorptionSum(const Constants &constants, double E, int first, int last);

/// Whether a histogram follows a curve: two samples of 20, one from each, are compared as Smirnov does.
class DistributionTest {
public:
    struct Result {
        double probability; // of samples that differ so much though they come from one distribution
        int bins;           // of the histogram that were kept
        int statistic;      // largest difference of the two sample counts
    };
    /// The curve is given at XA; the histogram has one edge more than values. Nothing for fewer than 5 or more than 50
    /// bins in the range that both cover.
    std::optional<Result> KRKS22(std::span<const double> XA, std::span<const double> YA, std::span<const double> XB,
                                 std::span<const double> YB);

private:
    double draw(); // of its own: a comparison must not disturb the streams of a run
    std::uint32_t state = 55690271;
};
