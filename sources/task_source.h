// The source block that ends the task files of the labs BARRIER, BREMSSTRAHLUNG and FLUX.
#pragma once
#include "physics/transport.h"
#include "sources/emitter.h"
#include "sources/energies.h"
#include "sources/radionuclides.h"

/// What the lab has read before its source: its zones, and the planes behind which it scores.
struct SourceSite {
    const ZoneGrid &grid;
    std::vector<double> ZRI{};  // planes of the integral results, cm, ascending
    std::vector<double> ZBAR{}; // barrier planes of the differential results
};

struct TaskSourceKind;

class TaskSource {
public:
    /// Reads and checks the block, logs it and one test particle, which stays in t.particle.
    TaskSource(RecordReader &in, const SourceSite &site, const std::filesystem::path &radionuclideBase, Transport &t);

    /// Begins history number t.NIST; the same number again repeats a history that failed.
    void begin(Transport &t);
    /// The history's next source particle into t.particle; false when it has no more. A decay emits several, all from
    /// one point. A source in front of the target stands in vacuum: its particles come to the front face, and one that
    /// misses the target has left it (NZ < 0).
    bool ISTIST(Transport &t);
    /// The highest energy of its particles, MeV; not for radionuclides, whose energies stand in their base.
    double highestEnergy() const;
    bool decays() const; // a history is a decay

    std::string nameist;        // "ist", "ist1", "ist3", "ist3g", "ist_rad" or "ist_xrbr"
    int NP0 = Particle::photon; // kind of the particles
    double E0 = 0;              // MeV
    int NSW = 0;                // from 1 on results are normalised to the sum of WIST, else to the histories
    double WIST = 1;            // spectrum weight of the particle emitted last
    RadionuclideMixture nuclides;

private:
    void readCommon(CheckedRecords &block, const std::filesystem::path &radionuclideBase);
    void readTube(CheckedRecords &block);
    void logWords(Log &log) const;
    void findStart(Particle &p, Transport &t);
    void reachFront(Particle &p) const;
    void logEmission(Transport &t, const Emission *emission);

    const TaskSourceKind *kind = nullptr;
    SourceSite site;
    Emitter emitter;
    Energies energies;
    bool emitted = false; // the history has its particle, or its first one
    int logged = 0;
    std::int64_t history = 0;
    Particle start; // the history's first particle: the others of its decay start there, too
};
