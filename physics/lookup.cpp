#include "physics/lookup.h"
#include "physics/photon_coefficients.h"
#include "platform/files/log.h"
#include "shell/numerics/interpolation.h"
#include <algorithm>
#include <cmath>
#include <string>

namespace {

const Column &column(const Column *table, int number) { return table[number - 1]; }

/// Words of a column in its table, as the log names them.
int firstWord(int N1) { return gridPoints * (N1 - 1) + 1; }
int lastWord(int N1) { return gridPoints * N1; }

double outside(Transport &t, int N1, double X, const Column &A, const char *title, const char *particle) {
    int n = gridPoints;
    t.log.line(title);
    if (particle)
        t.log.line(particle, t.NIST, t.particle.NP, t.particle.E);
    else
        t.log.line(" NIST=", t.NIST);
    t.log.line(" I1,I2,N1,X:", firstWord(N1), lastWord(N1), N1, X);
    t.log.line(" A(I1),A(I1+1),A(I1+2):", A[0], A[1], A[2]);
    t.log.line(" A(I2-2),A(I2-1),A(I2):", A[n - 3], A[n - 2], A[n - 1]);
    t.log.line(std::string(title, 7) + std::string(38, '='));
    return notInTable;
}

} // namespace

double wayOf(const Matter &matter, int NP, double E, int NB) {
    const Medium &medium = matter[NB];
    const Constants &c = matter.constants;
    if (NP == Particle::photon) return medium.volume / SBG(E, medium).ST;
    const Column &range = NP == Particle::proton     ? c.proton(ProtonQuantity::totalRange, NB - 1)
                          : NP == Particle::electron ? c.electron(ElectronQuantity::totalRangeElectron, NB - 1)
                                                     : c.electron(ElectronQuantity::totalRangePositron, NB - 1);
    return *LINTX(std::clamp(E, matter.EMIN, matter.EMAX), c.TABE[0], range) * medium.volume;
}

double QUIP(Transport &t, int N1, int K, double &X) {
    constexpr double nearby = 0.02;
    const Column &A = column(t.matter.constants.TABE, N1), &values = column(t.matter.constants.TABE, K);
    double low = A[0], high = A[gridPoints - 1];
    double end = X < low ? low : high;
    if (X < low || X > high) {
        if (!(std::abs(X - end) / end < nearby)) {
            bool below = X < low;
            t.log.line(below ? "QUIP) ОШИБКА! X < A(I1) =======" : "QUIP) ОШИБКА! X > A(I2) =======");
            if (below) {
                t.log.line(" NIST,NP,E:", t.NIST, t.particle.NP, t.particle.E);
                t.log.line(" I1,I2,N1,X:", firstWord(N1), lastWord(N1), N1, X);
                t.log.line(" A(I1),A(I1+1):", A[0], A[1]);
            } else {
                t.log.line(" I2-1,I2,N1,X:", lastWord(N1) - 1, lastWord(N1), N1, X);
                t.log.line(" A(I2-1),A(I2):", A[gridPoints - 2], A[gridPoints - 1]);
            }
            t.log.line("QUIP) =========================");
            return notInTable;
        }
        X = end;
    }
    return *NKINT(X, A, values);
}

double QUIPL(Transport &t, int N1, int K, double X) {
    const Column &A = column(t.matter.constants.TABE, N1);
    if (auto value = LINTX(X, A, column(t.matter.constants.TABE, K))) return *value;
    return outside(t, N1, X, A, "QUIPL) ОШИБКА! X < A(I1).OR.X > A(I2) =======", nullptr);
}

double QUIPP(Transport &t, int N1, int K, double X) {
    const Column &A = column(t.matter.constants.TABP, N1);
    if (auto value = LINTX(X, A, column(t.matter.constants.TABP, K))) return *value;
    return outside(t, N1, X, A, "QUIPP) ОШИБКА! X < A(I1).OR.X > A(I2) =======", " NIST,,NP,E:");
}
