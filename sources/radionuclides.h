// Mixtures of radionuclides: the base ist_rad.txt, and what one decay emits.
#pragma once
#include "physics/particle.h"
#include "sources/checked_records.h"
#include "sources/energies.h"
#include <array>

/// Radiations of a decay, in the order in which they are handed out.
enum class Radiation { betaMinus, gamma, xray, alpha, electrons, betaPlus };
inline constexpr std::size_t radiations = 6;
const char *nameOf(Radiation kind); // as the logs give it

struct Emission {
    Radiation kind;
    double E;     // MeV; of a beta spectrum it is drawn
    double yield; // per decay; the particle carries it as its weight
    int line;     // number of the line in the base
};

struct Nuclide {
    std::string name;
    double share = 1;                    // of the decays
    std::vector<Emission> emissions;     // all that the task counts
    std::array<int, radiations> lines{}; // how many of each kind the base has
    Distribution betaMinus, betaPlus;    // energy spectra
};

/// Which radiations a task counts, and from which yield on.
struct Counted {
    std::array<bool, radiations> kind{};
    std::array<double, radiations> least{};
};

/// The entry of a nuclide in the base, or of the first one whose name begins so. Throws LabStop when there is none.
Nuclide readNuclide(RecordReader &base, const std::string &name, const Counted &counted, Log &log);

class RadionuclideMixture {
public:
    /// The records of a source block from the six switches to the last share.
    void read(CheckedRecords &block, const std::filesystem::path &base);

    /// Begins a decay: chooses its nuclide. The decay before it counts, unless this one repeats it.
    void decay(Random &random, bool repeated);
    /// The next particle of the decay: its kind, energy and yield. None when the decay is exhausted.
    const Emission *next(Particle &p, Random &random);
    const Nuclide &nuclide() const { return nuclides[chosen]; }
    const std::vector<Nuclide> &all() const { return nuclides; }
    HighestEnergies highest() const;
    double highestYield() const;

    struct Sum {
        double yield = 0, energy = 0; // MeV
        Sum &operator+=(const Sum &other) {
            yield += other.yield, energy += other.energy;
            return *this;
        }
    };
    Sum emitted(Radiation kind) const; // in all decays

private:
    void checkShares(CheckedRecords &block) const;

    std::vector<Nuclide> nuclides;
    std::size_t chosen = 0, given = 0;
    std::array<Sum, radiations> before, now; // sums of the decays before this one, and of this one
};
