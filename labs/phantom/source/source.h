// The source block of a phantom's task file: eight kinds of sources, from a point of one energy to a recorded beam.
#pragma once
#include "labs/phantom/source/recorded_beam.h"
#include "labs/phantom/zones/body.h"
#include "sources/energies.h"
#include "sources/source_block.h"
#include <functional>
#include <optional>

/// What a source asks of the phantom.
struct PhantomSite {
    std::vector<double> ZZON;                                          // back faces of the zones, cm
    double XY_MAX = 0;                                                 // half of their side, cm
    std::function<int(int NZ, double X, double Y, double Z)> PHAN_NXY; // part of the zone that holds a point
    const double *UG_ROT = nullptr;                                    // angle of the history's beam, when it turns
    std::filesystem::path folder, radionuclideBase;                    // of recorded particles; ist_rad.txt
};

struct PhantomSourceKind;

class PhantomSource : public SourceBlock {
public:
    /// Reads and checks the block (PHAN_ISTIST) and logs it.
    PhantomSource(RecordReader &in, PhantomSite site, Transport &t);

    /// The history's next source particle into t.particle; false when it has no more. A decay emits several, all from
    /// one point.
    bool emit(Transport &t);

    double teta() const { return first.emitter.teta; } // angle of its axis to Z, degrees
    Position middle() const;                           // where it stands, cm
    bool replays() const;                              // particles that an earlier run has recorded
    /// Histories after which the particles repeat: recorded ones, or those of an energy that goes up and down; 0 never.
    std::size_t repeatsAfter() const {
        return replays() ? recorded.size() : energySweep.n > 1 ? 2 * std::size_t(energySweep.n) : 0;
    }
    std::optional<int> particles() const; // their kind, unless there are several
    HighestEnergies highest() const;
    bool emitsElectrons() const { // or positrons
        const HighestEnergies all = highest();
        return all[Particle::electron] + all[Particle::positron] > 0;
    }

private:
    /// A place with its directions, energy and kind; the two-point source has two.
    struct Beam {
        int NP = Particle::photon;
        Energies energies;
        Emitter emitter;
    };

    void readBeam(CheckedRecords &block, Beam &beam);
    void readProtons(CheckedRecords &block, Beam &beam);
    void readPoint(CheckedRecords &block, Beam &beam, int number);
    void mustFit(CheckedRecords &block, double RIS) const; // RIS in mm
    void readSweep(CheckedRecords &block);
    void readRecorded(CheckedRecords &block);
    void readTube(CheckedRecords &block);
    void logWords(Log &log, const Beam &beam) const;
    void logBeta(Log &log) const;
    void tryPlace(CheckedRecords &block, const Beam &beam) const;

    double sweep();
    const Beam &drawBeam(Random &random) const;
    bool drawStart(Particle &p, const Beam &beam, Random &random) const; // false: not before or in the phantom
    void findStart(Particle &p, const Beam &beam, Transport &t);
    bool holds(const Particle &p) const;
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
    RecordedBeam recorded;
    int npovt = 0; // places beyond the phantom that the log has told
};
