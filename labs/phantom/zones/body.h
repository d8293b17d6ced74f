// Convex bodies inside a zone of the phantom: up to two pairs of planes and a round surface bound them.
#pragma once
#include "physics/direction.h"
#include <array>
#include <limits>

struct Position {
    double X = 0, Y = 0, Z = 0; // cm
};

/// The part of a straight flight that lies inside a body, in cm from its start; empty where it misses the body.
struct Chord {
    double from = -std::numeric_limits<double>::infinity(), to = std::numeric_limits<double>::infinity();
    bool empty() const { return !(from < to); }
    void cut(double least, double most) {
        if (least > from) from = least;
        if (most < to) to = most;
    }
};

class Body {
public:
    /// An upright prism: half sizes DX and DY about the centre; `slope` is how far it moves along X with each cm of Z.
    static Body prism(Position centre, double DX, double DY, double slope = 0);
    /// An upright cylinder or cone: its radius at the centre's Z, and how much it grows with each cm of Z.
    static Body round(Position centre, double R, double growth = 0);
    /// A cylinder that lies across: half its length, and its angle to the X axis in radians.
    static Body lying(Position centre, double R, double half, double angle);
    static Body ball(Position centre, double R);
    /// A plate without an edge: half its thickness, and the angle between it and the Z axis in radians.
    static Body slab(Position centre, double half, double angle);

    /// Below 0 inside, above 0 outside; never more than the distance to the surface.
    double distance(const Position &p) const;
    Chord chord(const Position &p, const Direction &w) const;
    /// Of a slab: whether the point lies on its side of low Z.
    bool isBefore(const Position &p) const;

private:
    struct Pair { // |n . (p - centre)| < half
        Position n;
        double half;
    };
    Position centre;
    std::array<Pair, 2> pairs{};
    int planes = 0; // pairs of them
    bool rounded = false;
    Position axis; // of the round surface; a ball has none
    double R = 0, growth = 0;
    double steepness = 1; // cosine of the cone's half-angle
};
