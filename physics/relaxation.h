// What an atom with an empty place in its K or L shell gives off.
#pragma once
#include "constants/elements.h"
#include "shell/numerics/random.h"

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
