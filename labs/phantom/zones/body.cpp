#include "labs/phantom/zones/body.h"
#include <algorithm>
#include <cmath>

namespace {

double dot(const Position &a, const Position &b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
Position minus(const Position &a, const Position &b, double times = 1) {
    return {a.X - times * b.X, a.Y - times * b.Y, a.Z - times * b.Z};
}

} // namespace

Body Body::prism(Position centre, double DX, double DY, double slope) {
    Body body;
    body.centre = centre;
    double length = std::hypot(1, slope);
    body.pairs = {{{{1 / length, 0, -slope / length}, DX / length}, {{0, 1, 0}, DY}}};
    body.planes = 2;
    return body;
}

Body Body::round(Position centre, double R, double growth) {
    Body body;
    body.centre = centre, body.axis = {0, 0, 1};
    body.rounded = true;
    body.R = R, body.growth = growth;
    body.steepness = 1 / std::hypot(1, growth);
    return body;
}

Body Body::lying(Position centre, double R, double half, double angle) {
    Body body = round(centre, R);
    body.axis = {std::cos(angle), std::sin(angle), 0};
    body.pairs[0] = {body.axis, half};
    body.planes = 1;
    return body;
}

Body Body::ball(Position centre, double R) {
    Body body = round(centre, R);
    body.axis = {};
    return body;
}

Body Body::slab(Position centre, double half, double angle) {
    Body body;
    body.centre = centre;
    double sign = angle < 0 ? -1 : 1;
    body.pairs[0] = {{-sign * std::cos(angle), 0, sign * std::sin(angle)}, half};
    body.planes = 1;
    return body;
}

double Body::distance(const Position &p) const {
    Position u = minus(p, centre);
    double most = -std::numeric_limits<double>::infinity();
    for (int i = 0; i < planes; ++i) {
        const Pair &pair = pairs[std::size_t(i)];
        most = std::max(most, std::abs(dot(pair.n, u)) - pair.half);
    }
    if (!rounded) return most;
    double along = dot(u, axis);
    Position across = minus(u, axis, along);
    return std::max(most, (std::sqrt(dot(across, across)) - R - growth * along) * steepness);
}

bool Body::isBefore(const Position &p) const { return dot(pairs[0].n, minus(p, centre)) < 0; }

Chord Body::chord(const Position &p, const Direction &w) const {
    Chord chord;
    Position u = minus(p, centre), v{w.WX, w.WY, w.WZ};
    for (int i = 0; i < planes; ++i) {
        const auto &[n, half] = pairs[std::size_t(i)];
        double at = dot(n, u), speed = dot(n, v);
        if (speed != 0) {
            double a = (-half - at) / speed, b = (half - at) / speed;
            chord.cut(std::min(a, b), std::max(a, b));
        } else if (std::abs(at) >= half) {
            return {0, 0};
        }
    }
    if (!rounded) return chord;

    // |across|^2 < radius^2 along the flight is A t^2 + 2 B t + C < 0, in the nappe where the radius is above 0.
    double along = dot(u, axis), forward = dot(v, axis);
    double radius = R + growth * along, widens = growth * forward;
    Position across = minus(u, axis, along), aside = minus(v, axis, forward);
    double A = dot(aside, aside) - widens * widens, B = dot(across, aside) - radius * widens;
    double C = dot(across, across) - radius * radius, D = B * B - A * C;
    if (widens != 0) {
        double apex = -radius / widens;
        widens > 0 ? chord.cut(apex, chord.to) : chord.cut(chord.from, apex);
    }
    if (A == 0 && B == 0) return C < 0 ? chord : Chord{0, 0};
    if (A >= 0 && D <= 0) return {0, 0};
    double q = -(B + std::copysign(std::sqrt(std::max(D, 0.)), B)), one = q / A, other = q != 0 ? C / q : one;
    if (A > 0)
        chord.cut(std::min(one, other), std::max(one, other));
    else if (A == 0) // along the surface of a cone
        B > 0 ? chord.cut(chord.from, other) : chord.cut(other, chord.to);
    else // steeper than the cone: it never comes out again
        widens > 0 ? chord.cut(std::max(one, other), chord.to) : chord.cut(chord.from, std::min(one, other));
    return chord;
}
