// What an atom with an empty place in its K or L shell gives off.
#pragma once
#include "constants/elements.h"
#include "shell/numerics/random.h"
#include <algorithm>

/// A filled place in the K shell: an X-ray or an Auger electron, and new empty places in the L shell.
struct FilledK {
    double EKX = 0, EAUG = 0; // MeV
    int emptyL = 0;
};

inline FilledK fillK(const ElementShells &s, int Z, Random &random) {
    if (random.RANDD() >= s.wK) return {.EAUG = s.EK - 2.2 * s.EL3, .emptyL = random.RANDD() < 0.1 ? 1 : 2};
    if (random.RANDD() < s.alphaShare() || Z < 14)
        return {.EKX = random.RANDD() < 100 / s.IKa ? s.EKa1() : s.EKa2(), .emptyL = 1};
    return {.EKX = random.RANDD() < 0.8 || Z < 32 ? s.EKb1 : s.EKb2};
}

/// Number of L X-rays (of energy EgL) from one or two empty places in the L shell.
inline int fillL(const ElementShells &s, int empty, Random &random) {
    if (random.RANDD() < s.wL) return empty;
    if (random.RANDD() >= 0.5) return 0;
    return random.RANDD() < s.wL ? 1 : 0;
}

/// Mean energy of the X-rays that follow a photoabsorption at energy E, by the same shares.
inline double meanXRays(const ElementShells &s, int Z, double E) {
    auto filledL = [&](int empty) { return s.EgL * s.wL * (empty + (1 - s.wL) / 2); };
    const double alpha = Z < 14 ? 1 : s.alphaShare(), alpha1 = std::min(100 / s.IKa, 1.), beta1 = Z < 32 ? 1 : 0.8;
    const double line = alpha * (alpha1 * s.EKa1() + (1 - alpha1) * s.EKa2() + filledL(1)) +
                        (1 - alpha) * (beta1 * s.EKb1 + (1 - beta1) * s.EKb2);
    const double K = s.wK * line + (1 - s.wK) * (0.1 * filledL(1) + 0.9 * filledL(2)), L = E > s.EL3 ? filledL(1) : 0;
    return E >= s.EK ? s.KS * K + (1 - s.KS) * L : L;
}
