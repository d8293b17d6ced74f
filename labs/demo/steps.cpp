#include "labs/demo/steps.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"

DemoHistories::DemoHistories(const DemoTask &task, Transport &t)
    : HistoryLab{this->task.grid}
    , task(task)
    , scores(this->task.grid, t.log)
    , SVAC(std::sqrt(5) * std::max(task.DZ(), task.DR())) {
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

int DemoHistories::photon(Transport &t) { return photonStep(DemoPhoton(*this), t); }

int DemoHistories::electron(Transport &t) { return electronStep(DemoElectron(*this), t); }

int DemoHistories::proton(Transport &t) { return protonStep(DemoProton(*this), t); }

void DemoHistories::report(Transport &t, Fault fault) {
    if (fault == Fault::geometry) return; // GEOM has told it
    if (++told > 100) return;             // the others are only counted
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
    t.log.line("X,Y,Z:", p.X, p.Y, p.Z);
    t.log.line("WX,WY,WZ:", p.WX, p.WY, p.WZ);
    t.log.line("AL,S1,S:", t.step.AL, t.step.S1, t.step.S);
    t.log.line("RO,CA:", t.matter[task.num_sbs()].RO, t.step.CA);
    t.log.line("Q,NGOTO:", p.Q, DemoPhoton::finished);
}
