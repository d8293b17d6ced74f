#include "labs/albedo/steps.h"
#include "physics/steps/electron.h"
#include "physics/steps/photon.h"
#include "physics/steps/proton.h"
#include "physics/steps/run_step.h"

namespace {

struct AlbedoPhoton : RunStep<AlbedoHistories, PhotonPolicy> {
    using RunStep::RunStep;
    bool endsAtBirth(Transport &) { return true; } // deposits are not scored
};

template <class Kind> struct AlbedoCharged : RunStep<AlbedoHistories, Kind> {
    static constexpr bool annihilatesUnseen = false;

    AlbedoCharged(AlbedoHistories &run, const Transport &t)
        : RunStep<AlbedoHistories, Kind>(run) {
        const Particle &p = t.particle;
        const double way = p.E * t.matter[run.grid.HOMEP[std::size_t(p.NZ)]].volume; // it loses more than 1 MeV cm2/g
        const auto &[K, L] = run.xrays[std::size_t(p.NZ) - 1];
        this->K.on = p.Z - way < K, this->L.on = p.Z - way < L;
    }
    void emitted(Transport &, Particle &ray) { this->run.scores.deeper(ray, ray.Z); }
    bool confined(const Transport &t, double range) const { return this->run.confines(t, range); }
    double toPlane(const Transport &t) const { return this->run.toPlane(t.particle); }
};

} // namespace

AlbedoHistories::AlbedoHistories(AlbedoScores &scores, Transport &t)
    : HistoryLab{this->grid}
    , scores(scores)
    , grid(scores.task.grid())
    , source(scores.task.source) {
    scores.task.cutoffs.applyTo(t);
    t.QMIN = 1e-10;
    t.stores.SN.limit = 20;
    for (int s = 0; s < scores.task.LZ; ++s) {
        const Medium &medium = t.matter[scores.task.layers[std::size_t(s)].NV];
        auto depth = [&](double edge) { // 8 free paths of the hardest ones
            return grid.ZG[std::size_t(s) + 1] + (edge > t.EGL ? 8 * medium.volume / SBG(0.99 * edge, medium).ST : 0);
        };
        xrays[std::size_t(s)] = {depth(medium.electron.IK), depth(medium.electron.IL)};
    }
}

bool AlbedoHistories::emit(Transport &t) {
    if (t.emitted > 0) return false;
    const bool mono = source.num_ist_e == BeamSource::mono && source.NP0 != Particle::photon;
    t.particle = mono ? IST_ORV(source, t.random, t.log) : FN_IST(source, t.random, t.log);
    scores.emitted(t.particle);
    return true;
}

int AlbedoHistories::photon(Transport &t) { return photonStep(AlbedoPhoton(*this), t); }
int AlbedoHistories::electron(Transport &t) { return electronStep(AlbedoCharged<ElectronPolicy>(*this, t), t); }
int AlbedoHistories::proton(Transport &t) { return protonStep(AlbedoCharged<ProtonPolicy>(*this, t), t); }

void AlbedoHistories::store(Transport &t) {
    HistoryLab::store(t);
    if (t.stores.SN.free() < 0)
        warnOfStore(t, 5,
                    {">>>>>>>>>>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<<<<<<<<<<", "             ВНИМАНИЕ! MSN > 340",
                     "           ALB_PHT: STG) MSN="});
}

void AlbedoHistories::report(Transport &t, Fault fault) {
    logFault(t,
             {"* Сбой ALB_PHT * ФОТОНЫ * NIST=", "* Сбой ALB_ELP * ЭЛЕКТРОНЫ * NIST=",
              "* Сбой ALB_PRT * ПРОТОНЫ * NIST=", 5},
             fault);
}
