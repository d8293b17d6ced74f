#include "sources/emitter.h"
#include "constants/units.h"
#include "sources/beam.h"
#include <cmath>
#include <numbers>

double Emitter::drawDirection(Direction &d, Random &random) const {
    switch (law) {
    case Law::along: d = axis; break;
    case Law::cone: {
        if (!bias) {
            d = drawInCone(axis, cosine, random);
            break;
        }
        // The cosine x to the axis has the density exp(x) / C between that of the cone and 1.
        double x = std::min(1., cosine + std::log1p(random.RANDD() * std::expm1(1 - cosine)));
        d = SDA(axis, x, drawAzimuth(random));
        return (std::numbers::e - std::exp(cosine)) / (1 - cosine) * std::exp(-x);
    }
    case Law::cosine: d = SDA({}, std::sqrt(random.RANDD()), drawAzimuth(random)); break;
    case Law::table:
    case Law::histogram: d = SDA(aboutZ ? Direction{} : axis, angles.draw(random), drawAzimuth(random)); break;
    }
    return 1;
}

/// The point x, y of the source's plane: turned by teta about Y, then by fi about Z.
Particle Emitter::inPlane(double x, double y) const {
    double CT = std::cos(teta * degree), ST = std::sin(teta * degree);
    double CF = std::cos(fi * degree), SF = std::sin(fi * degree);
    Particle p;
    p.X = X0 + x * CT * CF - y * SF, p.Y = Y0 + x * CT * SF + y * CF, p.Z = Z0 - x * ST;
    return p;
}

/// A point beside the target is drawn again; a source that lies wholly there ends as a point in no zone.
template <class Draw> bool Emitter::drawInside(Particle &p, Draw draw) const {
    for (int i = 0; i < 10000; ++i) {
        draw();
        if (inside.holds(p, aslant)) return true;
    }
    return false;
}

void Emitter::onDisc(Particle &p, Random &random) const {
    double share = random.RANDD(), R = RIS * std::sqrt(share);
    if (place == Place::gaussianDisc) // normal in both directions, cut at RIS
        R = SIGR * std::sqrt(-2 * std::log1p(share * std::expm1(-RIS * RIS / (2 * SIGR * SIGR))));
    Direction across = SDA(axis, 0, drawAzimuth(random));
    p.X = X0 + R * across.WX, p.Y = Y0 + R * across.WY, p.Z = Z0 + R * across.WZ;
}

void Emitter::onRectangle(Particle &p, Random &random) const {
    constexpr double none = 1e-4; // cm; a smaller spread means an even side
    double x, y;
    random.normalPair(x, y);
    x = SIGX < none ? (random.RANDD() - 0.5) * DX_6 : x * SIGX;
    y = SIGY < none ? (random.RANDD() - 0.5) * DY_6 : y * SIGY;
    Particle at = inPlane(x, y);
    p.X = at.X, p.Y = at.Y, p.Z = at.Z;
}

bool Emitter::drawPoint(Particle &p, Random &random) const {
    auto round = [&](double R) { // about the Z axis
        Azimuth a = drawAzimuth(random);
        p.X = R * a.CF, p.Y = R * a.SF;
        return a;
    };
    auto between = [&](double low, double high) { return low + (high - low) * random.RANDD(); };
    switch (place) {
    case Place::point: p.X = X0, p.Y = Y0, p.Z = Z0; break;
    case Place::disc:
    case Place::gaussianDisc: return drawInside(p, [&] { onDisc(p, random); });
    case Place::rectangle: return drawInside(p, [&] { onRectangle(p, random); });
    case Place::none: return false;
    case Place::circle:
        round(RIS);
        p.Z = Z0;
        break;
    case Place::rings: p.Z = Z0; return drawInside(p, [&] { round(std::sqrt(rings.draw(random))); });
    case Place::innerCylinder: {
        Azimuth a = round(RIS);
        p.Z = between(ZN, ZK);
        p.direction() = {a.CF, a.SF, 0};
        break;
    }
    case Place::volumeRing:
    case Place::tableRing:
        round(std::sqrt(between(R1 * R1, R2 * R2)));
        p.Z = place == Place::tableRing ? alongZ.draw(random) : between(ZN, ZK);
        break;
    }
    return true;
}
