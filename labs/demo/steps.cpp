#include "labs/demo/steps.h"
#include "platform/files/log.h"

DemoHistories::DemoHistories(const DemoTask &task, Transport &t)
    : HistoryLab{this->task.grid}
    , task(task)
    , scores(this->task.grid)
    , seen(std::min(task.DZ(), task.DR()) / 500) {
    t.stores.SN.limit = 20, t.stores.SD.limit = 50;
    t.QMIN = 0.001;
}

bool DemoHistories::emit(Transport &t) {
    if (t.emitted > 0) return false;
    t.particle = IST_ORV(task.source, t.random, t.log);
    return true;
}

int DemoHistories::photon(Transport &t) {
    int code = photonStep(DemoPhoton(*this), t);
    if (t.stores.SN.free() < 5)
        warnOfStore(t, 5,
                    {">>>>>>>>>>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<<<<<<<<<<", "             ВНИМАНИЕ! MSN ВЕЛИКО!",
                     "         DEMO_PHT: STG) MSN/17="});
    return code;
}

int DemoHistories::electron(Transport &t) { return electronStep(DemoElectron(*this), t); }

int DemoHistories::proton(Transport &t) { return protonStep(DemoProton(*this), t); }

void DemoHistories::report(Transport &t, Fault fault) {
    static constexpr FaultTitles titles{"* Сбой DEMO_PHT * ФОТОНЫ * NIST=", "* Сбой DEMO_ELP * ЭЛЕКТРОНЫ * NIST=",
                                        "* Сбой DEMO_PRT * ПРОТОНЫ * NIST=", 100};
    if (logFault(t, titles, fault)) t.log.line("Q,NGOTO:", t.particle.Q, DemoPhoton::finished);
}
