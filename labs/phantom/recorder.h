// The phase-space recorder: particles that cross a plane of the phantom forward, for a later run to start from.
#pragma once
#include "labs/phantom/recorded_beam.h"
#include "physics/transport.h"
#include "platform/files/framed.h"
#include "platform/files/reader.h"
#include <array>
#include <optional>

/// Equal bins; what lies outside counts in the first or the last one, what lies on a bound in the one below it.
struct EvenBins {
    double first = 0, width = 1;
    int n = 0;
    double bound(int i) const { return first + i * width; }
    std::vector<double> bounds() const;
    std::size_t find(double value) const;
};

struct RecorderTask {
    enum Area { circle, rectangle };

    int NP_ISTDAT = 0; // 1: the run ends when the store is full; 2: it goes on
    std::filesystem::path nam_istdat;
    std::string tit_istdat;
    int NZON_ISTDAT = 1;
    double Z_ISTDAT = 0; // of the plane, cm
    int NTYP_PI = circle;
    double R_ISTDAT = 0, DX = 0, DY = 0; // radius, or half sides, cm
    std::int64_t NPR_MAX = 0;
    int NP_PART = 5;                                // kinds as they are replayed: 4 electrons and positrons, 5 all
    double EMAX_SP = 0, EMING_SP = 0, EMINE_SP = 0; // MeV; of photons and of charged particles
    double TET_POR = 90;                            // largest angle to the Z axis, degrees
    EvenBins photons, charged, angles, radii, x, y;
    int NP_SQPI = -1; // kind whose distribution over the rectangle is written; below 0 none

    bool keeps(int NP) const;
    bool drawsSurface(int NP) const; // whether this kind counts in NP_SQPI
};

/// What the recorded particles of one kind add up to, by their weights.
struct RecorderTally {
    std::int64_t N = 0;
    double QSUM = 0;
    std::vector<double> SP, UG, RAD, XD, YD; // by energy, angle, radius, X, Y
};

class Recorder {
public:
    /// Reads its block (PHANTOM_ISTDAT) and creates the file. `ZP` are the faces of the zones from 0 on.
    Recorder(RecordReader &in, int NP_ISTDAT, std::span<const double> ZP, double XY_MAX,
             const std::filesystem::path &folder, Log &log);

    /// The current particle has flown to the secondary slot: it is recorded when it has crossed the plane.
    void flown(const Transport &t);
    /// The history ended well, or it failed and leaves nothing.
    void keep() { whole = store.size(); }
    void discard() { store.resize(whole); }
    /// The store is full, and the run is to end.
    bool ends() const { return full && task.NP_ISTDAT < 2; }

    /// Before each report: what came since the last one joins the file and the tallies. A file that cannot grow is
    /// told.
    void append(const Transport &t);
    void close() { file.reset(); }
    bool isWritten() const { return file.has_value(); } // as long as it is open
    /// At the end: the distribution over the rectangle as "nam_istdat.sur". Returns what went wrong.
    std::string writeSurface(const Transport &t, bool decays);

    RecorderTask task;
    std::array<RecorderTally, 4> tallies; // by kind
    std::size_t NPR_WR = 0;               // particles in the file and in the tallies

private:
    void read(RecordReader &in, std::span<const double> ZP, double XY_MAX, const std::filesystem::path &folder,
              Log &log);
    void create(Log &log);
    void count(const RecordedParticle &one);
    void write(const RecordedParticle &one) { file->write(std::as_bytes(std::span(&one, 1))); }

    int before = 1; // the zone from which particles come to the plane: another one when it lies on a front face
    std::optional<FramedFile> file;
    std::vector<RecordedParticle> store;
    std::vector<double> surface; // DAT_SQPI, by x and y
    std::size_t whole = 0;       // particles of histories that ended well
    std::int64_t NIST_LAST = 0;
    bool full = false;
};
