#include "physics/large_turn.h"
#include "constants/elastic.h"
#include <algorithm>
#include <numbers>

LargeTurn::LargeTurn(const Absorber &absorber, Lepton kind, double E) {
    double all = 0;
    for (const Absorber::Atom &atom : absorber.atoms) {
        const double weight = atom.share / atom.A * atom.Z * (atom.Z + 1);
        const auto one = mottExpansion(kind, atom.Z, E, 1e-9);
        for (std::size_t i = 0; i < c.size(); ++i) c[i] += weight * one[i];
        all += weight;
    }
    for (double &value : c) value /= all;
    for (int i = 0; i <= 40; ++i) top = std::max(top, 1.001 * ratio(i / 20.));
}

LargeTurn::Beyond LargeTurn::beyond(double least) const {
    constexpr double end = std::numbers::sqrt2; // of s = sqrt(1 - cos theta)
    const double s = std::sqrt(least), log = 2 * std::log(end / s);
    // Integrals of s^n / (1 - cos)^2 and of s^n / (1 - cos) from `least` to 2.
    double number = 1 / least - 0.5 + 2 * c[0] * (1 / s - 1 / end) + c[1] * log, turn = log;
    double from = s, to = end;
    for (std::size_t n = 1; n <= c.size(); ++n) {
        const double integral = 2 * (to - from) / double(n);
        turn += c[n - 1] * integral;
        if (n + 2 <= c.size()) number += c[n + 1] * integral;
        from *= s, to *= end;
    }
    return {number, turn};
}

double LargeTurn::operator()(double least, Random &random) const {
    for (;;) {
        const double turn = 1 / (1 / least - random.RANDD() * (1 / least - 0.5));
        if (random.RANDD() * top < ratio(turn)) return std::min(turn, 2.);
    }
}
