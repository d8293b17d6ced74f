#include "physics/faults.h"
#include "physics/transport.h"

double ZAS_SN(Transport &t) {
    constexpr double negligible = 1e-6; // MeV; a positron has its photons still to send out
    double refused = 0;
    followWeaker(
        t, [](const Particle &p) { return p.E <= negligible && p.NP != Particle::positron; },
        [&](const Particle &p, bool noRoom) {
            if (noRoom) refused = p.E * p.Q;
        });
    if (t.stores.SN.free() < 0)
        warnOfStore(t, 3,
                    {"<<<<<<<<<<<<<<<<<<<<<>>>>>>>>>>>>>>>>>>>>>>>", "            ВНИМАНИЕ! MSN ВЕЛИКО!",
                     "    ZAS_SN)    Накопитель MSN/17=", "    NIST ="});
    return refused;
}
