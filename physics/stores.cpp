#include "physics/transport.h"
#include "platform/files/log.h"

double ZAS_SN(Transport &t) {
    constexpr double negligible = 1e-6; // MeV
    Particle &now = t.particle, &second = t.secondary;
    ParticleStore &store = t.stores.SN;
    t.PEN = true;

    const Particle &weaker = second.E > now.E ? now : second;
    if (weaker.E <= negligible) {
        if (&weaker == &now) now = second;
        return 0;
    }
    const Particle &stronger = &weaker == &now ? second : now;
    double refused = store.push(stronger) ? 0 : stronger.E * stronger.Q;
    if (&weaker == &second) now = second;

    if (store.size() > store.limit && t.told.mainStore < 3) {
        ++t.told.mainStore;
        t.log.line("<<<<<<<<<<<<<<<<<<<<<>>>>>>>>>>>>>>>>>>>>>>>");
        t.log.line("            ВНИМАНИЕ! MSN ВЕЛИКО!");
        t.log.line("    ZAS_SN)    Накопитель MSN/17=", store.size());
        t.log.line("    NIST =", t.NIST);
        t.log.line("<<<<<<<<<<<<<<<<<<<<<>>>>>>>>>>>>>>>>>>>>>>>");
    }
    return refused;
}
