#include "constants/calculation.h"
#include "platform/files/codepage.h"
#include <cmath>
#include <cstring>

void fillTask(const Task &task, Constants &c) {
    c.KCB = int(task.substances.size());
    c.EB = task.EB, c.EBR = task.EBR, c.EMAGS = task.EMAGS;
    int slot = 0;
    for (int i = 0; i < c.KCB; ++i) {
        auto &s = task.substances[i];
        std::memcpy(c.namesb[i], to1251(fit(s.name, 20)).data(), 20);
        c.KPB[i] = int(s.elements.size());
        c.RO[i] = s.RO, c.EMIGS[i] = s.EMIGS;
        for (auto &e : s.elements) {
            c.element[slot][0] = e.Z, c.element[slot][1] = e.A, c.element[slot][2] = e.share;
            ++slot;
        }
    }
}

void CPM(Calculation &calculation) {
    Constants &c = calculation.c;
    for (int i = 0; i < c.KCB; ++i) {
        double sumZ = 0, sumZZ = 0, scattering = 0, logarithmic = 0;
        auto [first, last] = c.slots(i);
        for (int e = first; e < last; ++e) {
            auto [Z, A, share] = c.element[e];
            double a2 = (Z / 137) * (Z / 137);
            c.elementFunction[e][0] = std::log(Z);
            // Coulomb correction f(Z), first four terms of its series.
            c.elementFunction[e][1] = a2 * (1 / (1 + a2) + 0.5 / (4 + a2) + 0.3333 / (9 + a2) + 0.25 / (16 + a2));
            c.elementFunction[e][2] = std::pow(Z, double(0.3333f));
            c.elementFunction[e][3] = Z * Z * Z * Z * Z;
            double k = share * Z * (Z + 1) / A;
            sumZ += share * Z / A, sumZZ += share * Z * Z / A, scattering += k;
            logarithmic += k * (5.347 - 0.167 * std::log(Z * A)); // ln(210 (Z A)^(-1/6)), heavy particles
        }
        c.mixture[0][i] = sumZ, c.mixture[1][i] = sumZZ / sumZ, c.mixture[2][i] = scattering;
        c.mixture[3][i] = scattering * 6702.33 / std::pow(sumZZ / sumZ, double(0.6667f));
        c.scattering[i] = logarithmic;
    }
}
