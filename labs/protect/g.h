// The integral G(k;p;u;g) over a source cylinder, by random points.
#pragma once
#include "shell/numerics/random.h"

/// In units of the cylinder's radius R: its height k and the distance p of the point P1 from its axis, in the plane of
/// its lower face; mean free paths in R of the source (u) and in the shield (g).
struct SourceCylinder {
    double k, p, u, g;
};

/// What a point of the source at height z, radius rho and azimuth cosine c (seen from P1) sends to P1.
double CACS_G(const SourceCylinder &source, double z, double rho, double c);

struct IntegralG {
    explicit IntegralG(const SourceCylinder &source)
        : source(source) {}
    void add(Random &random, long points);

    SourceCylinder source;
    long Npoints = 0;
    double G = 0, error = 0;

private:
    double sum = 0, squares = 0;
};
