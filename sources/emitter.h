// Where source particles start and into which direction they fly: what the source kinds of the task files share.
#pragma once
#include "physics/particle.h"
#include "physics/zones.h"
#include "sources/checked_records.h"
#include "sources/distribution.h"

/// What the lab has read before its source: its zones, and the planes behind which it scores.
struct SourceSite {
    const ZoneGrid &grid;
    std::vector<double> ZRI{};  // planes of the integral results, cm, ascending
    std::vector<double> ZBAR{}; // barrier planes of the differential results
};

enum class Place { point, disc, gaussianDisc, circle, rings, innerCylinder, volumeRing, tableRing };
enum class Law { along, cone, cosine, table, histogram };

/// How a kind of source reads its block: which place NGIST and which law of directions NUIST stand for, and its words.
struct EmitterKind {
    std::string routine; // its name in messages
    std::vector<Place> places;
    std::vector<Law> laws;
    const char *radius, *along, *cone, *cosine; // what it writes of a disc and of its directions
    bool keepInside = false;                    // points of a disc beyond the outer radius are drawn again
    bool decays = false;                        // its cone may prefer the axis, and R1, R2 come before ZN, ZK
};

struct Emitter {
    Place place = Place::point;
    Law law = Law::along;
    double teta = 0, fi = 0;       // of the axis, degrees
    Direction axis;                // WX0, WY0, WZ0
    double X0 = 0, Y0 = 0, Z0 = 0; // cm
    double Q0 = 1, RIS = 0, SIGR = 0, ZN = 0, ZK = 0, R1 = 0, R2 = 0;
    double cosine = 1; // of the cone's half-angle UGR
    bool bias = false; // directions near the axis are preferred, with a weight

    /// Records "teta fi" to "RIS", and after the spectrum those of the place and the law.
    void readAxis(CheckedRecords &block);
    void readPlace(CheckedRecords &block, const EmitterKind &kind, int NGIST, const ZoneGrid &grid);
    void readLaw(CheckedRecords &block, const EmitterKind &kind, int NUIST);

    /// Sets the direction; returns its weight.
    double drawDirection(Direction &d, Random &random) const;
    /// Sets the point; the inner cylinder turns the direction outwards.
    void drawPoint(Particle &p, Random &random) const;

private:
    void readRings(CheckedRecords &block);
    void readLength(CheckedRecords &block, const ZoneGrid &grid, bool thick);
    void readRadii(CheckedRecords &block, const ZoneGrid &grid);
    void readDensityAlongZ(CheckedRecords &block);
    void readCone(CheckedRecords &block, const EmitterKind &kind);
    void readAngles(CheckedRecords &block, bool function);

    Distribution rings;  // over the square of the radius
    Distribution alongZ; // of the volume ring with a table
    Distribution angles; // over the cosine to the axis
    double insideR = 1e30;
};
