// The source block of a phantom's task file: eight kinds of sources, from a point of one energy to a recorded beam.
#pragma once
#include "physics/transport.h"
#include "sources/emitter.h"
#include "sources/energies.h"
#include "sources/radionuclides.h"
#include <functional>

/// What a source asks of the phantom.
struct PhantomSite {
    std::vector<double> ZZON;                                          // back faces of the zones, cm
    double XY_MAX = 0;                                                 // half of their side, cm
    std::function<int(int NZ, double X, double Y, double Z)> PHAN_NXY; // part of the zone that holds a point
    const double *UG_ROT = nullptr;                                    // angle of the history's beam, when it turns
    std::filesystem::path folder, radionuclideBase;                    // of recorded particles; ist_rad.txt
};

struct PhantomSourceKind;

class PhantomSource {
public:
    /// Reads and checks the block (PHAN_ISTIST) and logs it.
    PhantomSource(RecordReader &in, PhantomSite site, Transport &t);

    /// Begins history number t.NIST; the same number again repeats a history that failed.
    void begin(Transport &t);
    /// The history's next source particle into t.particle; false when it has no more. A decay emits several, all from
    /// one point.
    bool emit(Transport &t);

    std::string nameist;        // "phan_ist", "phan_ist1" ..
    int NP0 = Particle::photon; // kind of the particles; of a recorded beam those that count
    double E0 = 0;              // MeV
    int NSW = 0;                // from 1 on results are normalised to the sum of WIST, else to the histories
    double WIST = 1;            // source weight factor of the particle emitted last
    double EMAX() const;        // no particle has more energy, a normal line's tail aside
    bool decays() const;        // a history is a decay
    RadionuclideMixture nuclides;

private:
    /// A place with its directions, energy and kind; the two-point source has two.
    struct Beam {
        int NP = Particle::photon;
        Energies energies;
        Emitter emitter;
    };
    struct Recorded { // a record of a phase-space file
        double NP, E, X, Y, WX, WY, WZ, Q;
    };

    void readBeam(CheckedRecords &block, Beam &beam);
    void readPoint(CheckedRecords &block, Beam &beam, int number);
    void readSweep(CheckedRecords &block);
    void readRecorded(CheckedRecords &block);
    void readTube(CheckedRecords &block);
    void logWords(Log &log, const Beam &beam) const;
    void tryPlace(CheckedRecords &block, const Beam &beam) const;

    double sweep();
    static Particle particleOf(const Recorded &one);
    bool replays(const Recorded &one) const;
    const Beam &drawBeam(Random &random) const;
    void findStart(Particle &p, const Beam &beam, Transport &t);
    int layer(double Z) const; // beyond the last one: one more than there are
    void logEmission(Transport &t, const Emission *emission);

    const PhantomSourceKind *kind = nullptr;
    PhantomSite site;
    Beam first, second;
    double SHARE_1 = 1; // of the first beam
    struct {
        double Emin = 0, E_STEP = 0;
        int n = 1, at = 0;
        bool down = false;
    } energySweep;
    std::vector<Recorded> recorded;
    std::size_t replayed = 0; // records handed out in this round

    bool emitted = false;      // the history has its particle, or its first one
    int logged = 0, npovt = 0; // particles, and places beyond the phantom, that the log tells
    std::int64_t history = 0;
    Particle start; // the history's first particle: the others of its decay start there, too
};
