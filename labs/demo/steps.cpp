#include "labs/demo/steps.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"

DemoHistories::DemoHistories(const DemoTask &task, Transport &t)
    : HistoryLab{this->task.grid}
    , task(task)
    , scores(this->task.grid, t.log) {
    t.stores.SN.limit = 20, t.stores.SD.limit = 50;
    t.QMIN = 0.001;
}

bool DemoHistories::emit(Transport &t) {
    if (std::exchange(emitted, true)) return false;
    t.particle = IST_ORV(task.source, t.random, t.log);
    t.E0 = t.particle.E;
    t.PEN = true;
    return true;
}

int DemoHistories::photon(Transport &t) {
    int code = photonStep(DemoPhoton(*this), t);
    const ParticleStore &store = t.stores.SN;
    if (store.size() > store.limit - 5 && warnings < 5) {
        ++warnings;
        t.log.line(">>>>>>>>>>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<<<<<<<<<<");
        t.log.line("             ВНИМАНИЕ! MSN ВЕЛИКО!");
        t.log.line("         DEMO_PHT: STG) MSN/17=", store.size());
        t.log.line(">>>>>>>>>>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<<<<<<<<<<");
    }
    return code;
}

int DemoHistories::electron(Transport &t) { return electronStep(DemoElectron(*this), t); }

int DemoHistories::proton(Transport &t) { return protonStep(DemoProton(*this), t); }

void DemoHistories::report(Transport &t, Fault fault) {
    if (fault == Fault::geometry || fault == Fault::nowhere) return; // the geometry has told it
    if (++told > 100) return;                                        // the others are only counted
    const Particle &p = t.particle, &end = t.secondary;
    bool proton = p.NP == Particle::proton;
    auto by = [&](const char *electrons, const char *protons) { return std::string(proton ? protons : electrons); };
    std::string reason = fault == Fault::circles       ? "кружит в вак-ме в B-поле"
                         : fault == Fault::aboveTables ? "E-поле: E > Emax констант"
                         : fault == Fault::slowInField ? by("E<EEL в вак-ме в B-поле", "E<EPL в вак-ме в B-поле")
                                                       : "столкновение в вакууме";
    t.log.line(by("* Сбой DEMO_ELP * ЭЛЕКТРОНЫ * NIST=", "* Сбой DEMO_PRT * ПРОТОНЫ * NIST="), t.NIST);
    t.log.line("***ПРИЧИНА:", fit(by("[ELP] ", "[PRT] ") + reason, 40));
    t.log.line(by("NP,E,E1,EKS:", "NP,E,E1,EKSP:"), p.NP, p.E, end.E, t.step.EKS);
    t.log.line("NZ,NZ1,IZ,IR:", p.NZ, end.NZ, t.IZ, t.IR);
    proton ? t.log.line("X,Y,Z:", p.X, p.Y, p.Z) : t.log.line("X,Y,Z,A1:", p.X, p.Y, p.Z, p.A1);
    t.log.line("WX,WY,WZ:", p.WX, p.WY, p.WZ);
    double share = t.step.SMM > 0 ? t.step.S / t.step.SMM : t.step.S1 / zones.farAway(),
           RO = t.matter[task.num_sbs()].RO;
    t.log.line(by("AL,S1,S,S/SMM:", "AL,S1,S,S/SMP:"), t.step.AL, t.step.S1, t.step.S, share);
    proton ? t.log.line("RO,CAA,CA,DA:", RO, t.step.CA, t.step.CA, 0) : t.log.line("RO,CA:", RO, t.step.CA);
    t.log.line("Q,NGOTO:", p.Q, DemoPhoton::finished);
}
