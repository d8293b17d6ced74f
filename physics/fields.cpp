/*
 * Moves charged particles through uniform electric and magnetic fields, without any state between
 * calls. Both movers first multiply the fields by the charge, and the magnetic one by the rigidity
 * too, so that pushes come out in MeV/c. POLE_2 goes by a given length and takes losses in matter
 * into account; coast goes by time, for flight without matter. Both return the displacement, the
 * new direction and the field's work.
 */
#include "physics/fields.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// A particle of 3 MeV/c that flies across a field of 1 T thus runs on a circle of about 1 cm
// radius.
constexpr double rigidity = 2.99793; // MeV/c for a tesla and a centimetre

struct Vector {
    double x, y, z;
    Vector operator+(const Vector &v) const { return {x + v.x, y + v.y, z + v.z}; }
    Vector operator-(const Vector &v) const { return {x - v.x, y - v.y, z - v.z}; }
    Vector operator*(double f) const { return {x * f, y * f, z * f}; }
    double operator*(const Vector &v) const { return x * v.x + y * v.y + z * v.z; }
    double length() const { return std::sqrt(*this * *this); }
};

Vector cross(const Vector &a, const Vector &b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
Vector vector(const std::array<double, 3> &v) { return {v[0], v[1], v[2]}; }
Vector vector(const Direction &w) { return {w.WX, w.WY, w.WZ}; }

// From (T + M)² = p² + M²; multiplied out like this, it loses no digits when T is small against M.
double momentumOf(double T, double M) { return std::sqrt(T * (T + 2 * M)); }
double speedOf(double T, double M) { return momentumOf(T, M) / (T + M); }

} // namespace

double fieldStepLimit(const Field &field, const Particle &particle, double most) {
    double M = massOf(particle.NP), p = momentumOf(particle.E, M), beta = speedOf(particle.E, M);
    // Force acts per time, so a slow particle gathers more momentum on each cm: hence the division
    // by its speed. The energy must be above zero.
    double electric = vector(field.E).length() / beta;
    // A particle that flies along the magnetic field may be turned out of it on the way.
    double magnetic = rigidity * vector(field.B).length();
    double change = std::max(electric, magnetic) / p; // for each cm
    // With 3 MeV/c across 1 T the change is about 1 for each cm, so most = 0.02 allows 0.02 cm.
    // Without a field there is practically no limit.
    return change > 0 ? most / change : 1e30;
}

StepEnd coast(const Field &field, int NP, const Direction &w, double E0, double share) {
    constexpr double slow = 1e-5; // MeV; a slower particle is not in the same place for long
    const double M = massOf(NP), q = charge(NP), p0 = momentumOf(E0, M), W0 = E0 + M;
    const Vector E = vector(field.E) * q, B = vector(field.B) * (rigidity * q), P = vector(w) * p0;
    const double force = E.length() + cross(P, B).length() / W0;
    // The floor under the momentum gives even a particle at rest some time to be pushed away
    // again. The cap of 1e6 takes over where there is no force and the quotient is infinite.
    const double time = share * std::min(0.02 * std::max(p0, momentumOf(slow, M)) / force, 1e6); // times c, cm

    // Half of the push, the turn about the magnetic field, the other half (Boris 1970).
    const Vector half = P + E * (time / 2);
    const Vector turn = B * (time / 2 / std::sqrt(half * half + M * M));
    // The factor 2 / (1 + turn²) makes this a pure rotation: turned is as long as half, so the
    // magnetic field does no work.
    const Vector turned = half + cross(half + cross(half, turn), turn) * (2 / (1 + turn * turn));
    const Vector end = turned + E * (time / 2);
    const double p = end.length(), W = std::sqrt(p * p + M * M);
    // W² - W0² equals (end - P) * (end + P), and the magnetic part of end - P is perpendicular to
    // the sum. So E * way is just W - W0.
    const Vector way = (P + end) * (time / (W0 + W)); // so energy follows the potential
    return {{end.x / p, end.y / p, end.z / p}, way.x, way.y, way.z, E * way};
}

// Holds for a helix too: the length flown in one turn does not depend on its slope. Without a
// magnetic field the result is infinite.
double wayRound(const Field &field, const Particle &particle) {
    return 2 * std::numbers::pi * momentumOf(particle.E, massOf(particle.NP)) / (rigidity * vector(field.B).length());
}

StepEnd POLE_2(const Field &field, int NP, const Direction &w, double E0, double E1, double S1) {
    double M = massOf(NP), q = charge(NP);
    Vector E = vector(field.E) * q, B = vector(field.B) * (rigidity * q);
    double T = E0, beta = speedOf(T, M), p0 = momentumOf(T, M), p1 = momentumOf(E1, M);
    Vector d = vector(w), P = d * p0;

    double change = (E * (S1 / beta) + cross(d, B) * S1).length() / p0;
    // The quotient is cut off, not rounded: a change of 0.05 gives two parts, and from 0.06 on
    // there are three.
    int parts = std::clamp(int(change / 0.02), 1, 3);
    double v = S1 / parts, loss = (T - E1) / parts, drag = (p0 - p1) / parts;
    // Pushes added across the direction would lengthen the momentum a little each time; bent then
    // scales it back to p0.
    bool keepsMomentum = E * E == 0 && E1 == T; // a magnetic field alone, in vacuum

    StepEnd end{w, 0, 0, 0};
    Vector way{0, 0, 0};
    for (int part = 0; part < parts; ++part) {
        double after = std::max(T - loss + E * d * v, 0.), middle = speedOf((T + after) / 2, M);
        Vector pushed = P + E * (v / middle);
        auto bent = [&](const Vector &along) { // momentum after this part, flown in the direction `along`
            Vector result = pushed + cross(along, B) * (v * beta / middle) - along * drag;
            return keepsMomentum ? result * (p0 / result.length()) : result;
        };
        // The predictor bends along the direction at the start, the corrector along the mean of
        // that and the predicted one.
        Vector predicted = bent(d), Pnew = bent((d + predicted * (1 / predicted.length())) * 0.5);
        double p = Pnew.length(), Tnew = std::sqrt(p * p + M * M) - M, betaNew = speedOf(Tnew, M);
        Vector dnew = Pnew * (1 / p);
        // The mean velocity times the time that v cm take at the mean speed. A straight flight
        // gives just v, a bent one less.
        Vector step = (d * beta + dnew * betaNew) * (v / (beta + betaNew));
        end.work += E * step;
        way = way + step;
        // T serves only the next part. The caller adds end.work to E1 for the final energy, as
        // RTES does between its pieces.
        T = Tnew, beta = betaNew, d = dnew, P = Pnew;
    }
    end.direction = {d.x, d.y, d.z};
    end.X = way.x, end.Y = way.y, end.Z = way.z;
    return end;
}
