/*
 * Puts a run's trouble into its log: failed steps, discarded histories, a main store that grows
 * full, and the first records of a store. The first three reports stop at a limit and keep their
 * counts in t.told; otherwise they leave the transport as it is. They read the particle, the
 * secondary and the step as they stand, so call them before these are overwritten.
 */
#include "physics/faults.h"
#include "physics/transport.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include <string>

namespace {

// A photon gets the same reason whatever the fault. The default also takes geometry and nowhere,
// but logFault turns those away before it asks.
std::string reasonOf(Fault fault, int NP) {
    if (NP == Particle::photon) return "[PHT] Столкновение в вакууме";
    bool proton = NP == Particle::proton;
    const std::string step = proton ? "[PRT] " : "[ELP] ";
    switch (fault) {
    case Fault::circles: return step + "кружит в вак-ме в B-поле";
    case Fault::aboveTables: return step + "E-поле: E > Emax констант";
    default: return step + "столкновение в вакууме";
    }
}

} // namespace

bool logFault(Transport &t, const FaultTitles &titles, Fault fault) {
    const Particle &p = t.particle, &end = t.secondary;
    const StepWords &step = t.step;
    bool photon = p.NP == Particle::photon, proton = p.NP == Particle::proton;
    const char *title = photon ? titles.photon : proton ? titles.proton : titles.electron;
    // The order of the conditions matters: a fault that has reported itself, or a kind without a
    // title, leaves before the counter rises. With most = 10 the tenth fault is still written and
    // the eleventh is only counted.
    if (fault == Fault::geometry || fault == Fault::nowhere || !title || ++t.told.faults > titles.most) return false;
    double RO = step.S1 > 0 ? step.S / step.S1 : 0, share = step.SMM > 0 ? step.S / step.SMM : 1;
    Log &log = t.log;
    log.line(title, t.NIST);
    log.line("***ПРИЧИНА:", fit(reasonOf(fault, p.NP), 40));
    photon ? log.line("NP,E,E1,Q:", p.NP, p.E, end.E, p.Q)
           : log.line(proton ? "NP,E,E1,EKSP:" : "NP,E,E1,EKS:", p.NP, p.E, end.E, step.EKS);
    log.line("NZ,NZ1,IZ,IR:", p.NZ, end.NZ, t.IZ, t.IR);
    proton ? log.line("X,Y,Z:", p.X, p.Y, p.Z) : log.line("X,Y,Z,A1:", p.X, p.Y, p.Z, p.A1);
    log.line("WX,WY,WZ:", p.WX, p.WY, p.WZ);
    if (photon) {
        log.line("AL,S1,S,RO:", step.AL, step.S1, step.S, RO);
        return true;
    }
    log.line(proton ? "AL,S1,S,S/SMP:" : "AL,S1,S,S/SMM:", step.AL, step.S1, step.S, share);
    proton ? log.line("RO,CAA,CA,DA:", RO, step.CA, step.CA, 0) : log.line("RO,CA:", RO, step.CA);
    return true;
}

void logDiscarded(Transport &t, const DiscardTitles &titles) {
    // Counts on beyond the limit, so told.discarded holds all the calls, while told.mainStore in
    // warnOfStore stops at its limit.
    if (t.told.discarded++ >= 10) return;
    const Particle &p = t.particle, &end = t.secondary;
    t.log.line(titles.first, t.NIST);
    t.log.line("***ПРИЧИНА:", "место частицы не найдено");
    t.log.line("NGOTO=", 777);
    t.log.line("NP,E,E1,", p.NP, p.E, end.E);
    t.log.line("NZ,NZ1,IZ,IR:", p.NZ, end.NZ, t.IZ, t.IR);
    t.log.line("X,Y,Z:", p.X, p.Y, p.Z);
    t.log.line("WX,WY,WZ:", p.WX, p.WY, p.WZ);
    t.log.line("CA,AL:", t.step.CA, t.step.AL);
    t.log.line("MSN,MIEK:", t.stores.SN.size(), t.stores.SD.size());
    if (titles.last) t.log.line(titles.last, t.NIST);
}

void warnOfStore(Transport &t, int most, std::initializer_list<std::string_view> lines) {
    if (t.told.mainStore >= most) return;
    ++t.told.mainStore;
    const ParticleStore &store = t.stores.SN;
    for (std::string_view line : lines) {
        // Without its trailing blanks and equals signs, "NSN_MAX =" becomes "NSN_MAX", which has
        // to be tested before the plain "MAX" that it also ends with. "MSN/17=" matches none of
        // the names and gets the count of particles: with 200 in the store it shows 200, and
        // "MSN=" shows 3400.
        std::string_view word = line.substr(0, line.find_last_not_of(" =") + 1);
        if (!line.ends_with('='))
            t.log.line(line);
        else if (word.ends_with("NIST"))
            t.log.line(line, t.NIST);
        else if (word.ends_with("NSN_MAX"))
            t.log.line(line, ParticleStore::room);
        else if (word.ends_with("MSN")) // in words of the store
            t.log.line(line, 17 * store.size());
        else
            t.log.line(line, word.ends_with("MAX") ? store.limit : store.size());
    }
    // Needs at least one line in the list.
    t.log.line(*lines.begin());
}

void dumpStore(Log &log, const char *title, const ParticleStore &store, int records, const Format &layout) {
    log.line(title);
    std::vector<double> words;
    // Goes by the energy and not by store.size(), and ends at the first record without energy.
    for (int k = 0; k < records && store[k].E > 0; ++k) {
        const Particle &p = store[k];
        words.insert(words.end(), {double(p.NP), double(p.NZ), double(p.NZI), double(p.NZD), p.E, p.TF, p.WX, p.WY,
                                   p.WZ, p.X, p.Y, p.Z, p.Q, p.A1, p.TAG1, p.TAG2, p.TAG3});
    }
    if (!words.empty()) log.write(layout, words);
}
