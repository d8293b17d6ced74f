// All that a PHANTOM task file says. Lengths are in cm, but for those that stay in the detector's millimetres.
#pragma once
#include "labs/phantom/detector.h"
#include "labs/phantom/rotation.h"
#include <filesystem>
#include <string>

class RecordReader;

/// A part of the main detector whose dose is of interest: a figure in one plane, over a range of layers or columns.
struct Region {
    static constexpr int NT_MAX = 100;

    int NTYPE2_AREA = 1;             // 1 circle, 2 polygon
    double start = 0, end = 0;       // along Z (plane YX) or X (plane YZ), mm
    double centre = 0, Y = 0, R = 0; // of a circle, mm; `centre` is its X (YX) or Z (YZ)
    std::vector<double> XZ, YB;      // points of its border, mm: X or Z, and Y

    // What follows from it.
    int first = 1, layers = 0; // detector layers or columns
    struct Column {
        int index, Y1, Y2; // cells Y1 to Y2 of this column of X (YX) or layer of Z (YZ)
    };
    std::vector<Column> columns; // the same in every layer
    int cells() const;           // of one layer
};

struct Regions {
    static constexpr int NAREA_MAX = 10;
    enum Plane { YX = 1, YZ = 2 };
    int plane = YX;
    std::vector<Region> list;

    /// Finds the layers and cells of a region from its millimetres; again when the grid or the region has changed.
    void settle(const MainDetector &detector);
};

/// Particles that fall on one layer of the main detector: where, and with which energy.
struct LayerParticles {
    int NP_XYEPART = -1;      // -1 none, 0 photons, 1 electrons, 2 positrons, 3 protons, 4 electrons and positrons
    int NZ_XYEPART = 1;       // layer
    std::vector<double> E_XY; // bounds of the spectrum, MeV
    bool counts(int NP) const { return NP == NP_XYEPART || (NP_XYEPART == 4 && (NP == 1 || NP == 2)); }
};

struct PhantomTask {
    std::string constants, title1, title2; // header lines; `constants` is the name of the constants file

    Phantom phantom;
    MainDetector detector;
    BeamDetector beam;
    double D_RODET = 0, SDD = 100, D_PROG = 1; // real beam detector: Gy/s, cm; dose rate at the program's own, Gy/s
    Regions regions;
    int NFOCDOSE = 0;
    double FOCDOSE = 0; // Gy
    Place focus;        // X_FD, Y_FD, Z_FD in the detector, mm
    Rotation rotation;

    double DSMPER = 1;
    bool NEPG = true;    // photons below their cut-off are absorbed, not lost
    bool NANOSR = false; // photons leave their mean energy in the detector all along their way
    LayerParticles layer;
    bool fields = false;

    std::int64_t NISTM = 0, NIST_PR = 0, NTR = 1000;
    int ITZAD = 0;
    int NP_ISTDAT = 0; // 0 no phase-space file, 1 the run ends when it is full, 2 it goes on
    int NP_YXDOSE = 0, NZ_YXDOSE = 0;
    std::string YXdose;                      // name of the file
    bool NPR1_NDP = false, NPR2_NDP = false; // report along the axis; for medicine

    /// Cell of the focal dose; none when there is no focal dose, or it lies outside the detector.
    std::optional<MainDetector::Cell> focalCell() const;
};

/// The records between the header lines and the source block, logged as they are read. The constants are loaded and the
/// cut-offs set.
PhantomTask readPhantomTask(RecordReader &in, const std::filesystem::path &folder, Transport &t);
