// All that a PHANTOM task file says before its source. Lengths are in cm, but for those that users see in the
// detector's millimetres.
#pragma once
#include "labs/phantom/detector.h"
#include "labs/phantom/recorder.h"
#include "labs/phantom/rotation.h"
#include "labs/phantom/source.h"
#include "scoring/bins.h"
#include "sources/checked_records.h"

/// A place of interest in the main detector: a figure in one plane, the same over a range of layers or columns.
struct Region {
    static constexpr int NT_MAX = 100;

    int NTYPE2_AREA = 1;             // 1 circle, 2 polygon
    double start = 0, end = 0;       // along Z (plane YX) or X (plane YZ), mm
    double centre = 0, Y = 0, R = 0; // of a circle, mm: X (YX) or Z (YZ), and Y
    std::vector<double> XZ, YB;      // points of the border, mm: X or Z, and Y

    // What follows for the grid of the detector.
    int first = 1, layers = 1; // layers along Z (YX) or columns along X (YZ)
    struct Column {            // cells that the figure holds in one column of X (YX) or one layer of Z (YZ)
        int index, Y1, Y2;
    };
    std::vector<Column> columns;
    int cells() const; // in one of its layers
};

struct Regions {
    static constexpr int NAREA_MAX = 10;
    enum Plane { YX = 1, YZ = 2 };

    int plane = YX; // of all regions
    std::vector<Region> list;

    /// Finds the layers and cells of a region: again after its figure or the grid has changed.
    void settle(Region &region, const MainDetector &detector) const;
};

/// Particles that fall on one layer of the main detector, by place and energy.
struct LayerParticles {
    int NP_XYEPART = -1; // -1 none, 0 photons, 1 electrons, 2 positrons, 3 protons, 4 electrons and positrons
    int NZ_XYEPART = 1;  // the layer
    Bins E_XY;           // MeV
    bool counts(int NP) const {
        return NP == NP_XYEPART || (NP_XYEPART == 4 && (NP == Particle::electron || NP == Particle::positron));
    }
};

struct PhantomTask {
    Phantom phantom;
    MainDetector detector;
    BeamDetector beam;
    double D_RODET = 0, SDD = 100; // the real beam detector: its dose rate, Gy/s, and distance, cm
    double D_PROG = 1;             // from it, the dose rate at the beam detector of the phantom
    Regions regions;
    int NFOCDOSE = 0;
    double FOCDOSE = 0; // Gy
    Position focus;     // X_FD, Y_FD, Z_FD in the detector, mm
    Rotation rotation;

    double DSMPER = 0.75; // a boundary beyond this share of a charged particle's step waits for the next one
    bool NEPG = true;     // photons below their cut-off are absorbed where they end
    bool NANOSR = false;  // photons leave their mean energy in the detector all along their way
    LayerParticles layer;
    std::int64_t NISTM = 0; // histories
    std::int64_t NIST_PR = 0, NTR = 1000;
    int ITZAD = 0;
    std::unique_ptr<Recorder> recorder; // none without a phase-space file
    int NP_YXDOSE = 0, NZ_YXDOSE = 1;   // layer whose distribution is written
    std::filesystem::path nam_YXdose;
    bool NPR1_NDP = false, NPR2_NDP = false; // reports along the axis, and for medicine

    /// The records from the colours of the substances to the source, which follows.
    PhantomTask(RecordReader &in, const std::filesystem::path &folder, Transport &t);
    PhantomTask(const PhantomTask &) = delete; // zones, sources and histories refer to it

    /// The cell of the focal point; none without one, or when it lies outside the detector.
    std::optional<std::size_t> focalCell() const;
    PhantomSite site(const std::filesystem::path &folder, const std::filesystem::path &radionuclideBase) const;
};
