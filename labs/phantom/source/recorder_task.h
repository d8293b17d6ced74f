// What a task file says of the phase-space recorder.
#pragma once
#include "scoring/bins.h"
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>

class Log;
class RecordReader;
struct CheckedRecords;

struct RecorderTask {
    enum Area { circle, rectangle };

    /// Reads the block (PHANTOM_ISTDAT) and checks it. `ZP` are the faces of the zones from 0 on.
    RecorderTask(RecordReader &in, int NP_ISTDAT, std::span<const double> ZP, double XY_MAX,
                 const std::filesystem::path &folder, Log &log);

    int NP_ISTDAT; // 1: the run ends when the store is full; 2: it goes on
    std::filesystem::path nam_istdat;
    std::string tit_istdat;
    int NZON_ISTDAT = 1;
    double Z_ISTDAT = 0; // of the plane, cm
    int before = 1;      // the zone from which particles come to it: another one when it lies on a front face
    int NTYP_PI = circle;
    double R_ISTDAT = 0, DX = 0, DY = 0; // radius, or half sides, cm
    std::int64_t NPR_MAX = 0;
    int NP_PART = 5;                                // kinds as they are replayed: 4 electrons and positrons, 5 all
    double EMAX_SP = 0, EMING_SP = 0, EMINE_SP = 0; // MeV; of photons and of charged particles
    double TET_POR = 90;                            // largest angle to the Z axis, degrees
    Bins photons, charged, angles, radii, x, y;     // equal ones: MeV, MeV, degrees, cm
    int NP_SQPI = -1; // kind whose distribution over the rectangle is written; below 0 none

    bool keeps(int NP) const;
    bool drawsSurface(int NP) const; // whether this kind counts in NP_SQPI

private:
    void readPlane(CheckedRecords &in, std::span<const double> ZP);
    void readArea(CheckedRecords &in, double XY_MAX);
    void readParticles(CheckedRecords &in);
    void readBins(CheckedRecords &in);
    void logBins(Log &log) const;
};
