// What the source blocks of all task files have in common: the line that names the kind of source, histories and the
// decays among them, the tubes.
#pragma once
#include "physics/transport.h"
#include "sources/beam.h"
#include "sources/emitter.h"
#include "sources/energies.h"
#include "sources/radionuclides.h"

class SourceBlock {
public:
    /// Begins history number t.NIST; the same number again repeats a history that failed.
    void begin(Transport &t);
    bool decays() const { return decay; } // a history is a decay

    std::string nameist;        // the kind of source, as the file names it
    int NP0 = Particle::photon; // kind of the particles
    double E0 = 0;              // MeV
    int energyLine = 0;         // where the file gives it, 0 if nowhere
    int NSW = 0;                // from 1 on results are normalised to the sum of WIST, else to the histories
    double WIST = 1;            // source weight factor of the particle emitted last
    RadionuclideMixture nuclides;

protected:
    // The first line names the kind of source, one of `kinds`. `routine` stands in the log.
    void readName(CheckedRecords &block, const std::string &routine);
    template <class Kinds> auto kindOf(CheckedRecords &block, const Kinds &kinds, const std::string &routine) {
        auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](auto &k) { return nameist == k.name; });
        if (kind == std::end(kinds)) refuseName(block, routine);
        block.routine = kind->emitter.routine;
        decay = kind->emitter.decays;
        return kind;
    }
    /// Kind and energy of the particles: NP0, E0, of a line FWHM.
    void readParticle(CheckedRecords &block, Energies &energies);
    static void mustHaveEnergy(CheckedRecords &block, double E);
    /// Which line of its nuclide an emission is; beta spectra have none.
    void logLine(Log &log, const Emission &emission) const;

    bool emitted = false; // the history has its particle, or its first one
    int logged = 0;       // particles that the log has told
    Particle start;       // the history's first particle: the others of its decay start there, too

private:
    [[noreturn]] void refuseName(CheckedRecords &block, const std::string &routine) const;

    bool decay = false;
    std::int64_t history = 0;
};

/// How a lab's task files write of a built-in spectrum: bremsstrahlung of an accelerator, or an X-ray tube.
struct TubeWords {
    int bremsstrahlung;  // its number in the file; the X-ray tube has the next one
    const char *integer; // what stands before the integer part of the energy
    const char *unknown; // what another number is wrong for
    const char *cone;    // what stands before the cone's half-angle
};

/// Reads all but the spectrum, which loadSpectrum has. The emitter's point stays in the unit of the file.
BeamSource readTube(CheckedRecords &block, const TubeWords &words, Emitter &emitter);
