#include "labs/barrier/steps.h"
#include "labs/barrier/report.h"
#include "physics/steps/electron.h"
#include "physics/steps/photon.h"
#include "physics/steps/proton.h"
#include "physics/steps/weights.h"

BarrierHistories::BarrierHistories(BarrierTask &task, Transport &t)
    : HistoryLab{task.grid}
    , task(task)
    , scores(task)
    , planes(task.ZRI) {
    planes.insert(planes.end(), task.ZRD.begin(), task.ZRD.end());
    std::sort(planes.begin(), planes.end());
    t.stores.SN.limit = t.stores.SD.limit = 50;
    t.QMIN = task.options.QGR;
}

bool BarrierHistories::begin(Transport &t) {
    if (t.NIST > task.run.NISTM || stops()) return false;
    task.source->begin(t);
    tracks.begin();
    return true;
}

bool BarrierHistories::emit(Transport &t) {
    while (task.source->ISTIST(t)) {
        const Particle &p = t.particle;
        scores.add(BarrierScores::WNS, task.source->WIST);
        scores.add(BarrierScores::ESUM_IST, p.E * p.Q);
        t.E0 = p.E;
        t.PEN = true;
        if (p.NZ > 0) return true;
        if (p.NP != Particle::deposit) scores.left(t); // it missed the barrier
    }
    return false;
}

void BarrierHistories::keep(Transport &t) {
    scores.keep();
    const std::int64_t every = task.run.NIST_PR;
    if (every <= 0 || t.NIST % every != 0 || intermediate.empty()) return;
    Log file;
    file.replace(intermediate);
    ZRN2_NDP(*this, t, file);
    file.close();
}

bool BarrierHistories::confines(const Transport &t, double range) {
    if (drawn(t) && range > seen) return false;
    const double Z = t.particle.Z;
    if (!gap.holds(Z)) gap = PlaneGap::at(planes, planesBehind(planes, Z, 0));
    return Z - gap.from > range && gap.to - Z > range;
}

void BarrierHistories::store(Transport &t) {
    storeOrEnd(t, [&](const Particle &p) { scores.stopped(t, p); });
    if (t.stores.SN.free() < 0)
        warnOfStore(t, 5,
                    {"<<<<<<<<<<<<<<<<<<<<<>>>>>>>>>>>>>>>>>>>>>>>", "      ZRN2_INSN)     ВНИМАНИЕ! ",
                     " Число массивов основного накопителя > MMAX",
                     "             MMAX =", "         NSN_MAX =", "            NIST ="});
}

namespace {

/// What the lab does in the steps of every kind.
template <class Kind> struct BarrierStep : Kind {
    BarrierHistories &run;

    explicit BarrierStep(BarrierHistories &run)
        : Kind(run.zones)
        , run(run) {}

    bool interrupted(const Transport &) { return run.stops(); }
    void trackPoint(Transport &t) {
        if (run.drawn(t)) run.tracks.add(t.particle, t.PEN);
    }
    void flown(Transport &t, const Medium &medium) { run.scores.ZRN2_DPR(t, medium); }
    void left(Transport &t) { run.scores.left(t); }
    void stopped(Transport &t) { run.scores.stopped(t, t.particle); }
    void deposited(Transport &t, double energy) { run.scores.deposit(t, energy); }
    void refused(Transport &t, double energy) { run.scores.deposit(t, energy); }
    void report(Transport &t, Fault fault) {
        static constexpr FaultTitles titles{
            "* Сбой ZRN2_PHT * ФОТОНЫ * NIST=", "* Сбой ZRN2_ELP NIST=", "* Сбой ZRN2_PRT * ПРОТОНЫ * NIST="};
        logFault(t, titles, fault);
    }
};

struct BarrierPhoton : BarrierStep<PhotonPolicy> {
    using BarrierStep::BarrierStep;

    int beforeFlight(Transport &t, const Medium &medium) { return beginFlight(weights(), *this, t, medium); }
    double stretch(const Transport &t) const { return stretchedPath(weights(), t); }
    bool averages(Transport &t) const { return absorbsByWeight(weights(), t); }
    /// Each electron that is set in motion leaves a positive charge; a pair leaves none.
    void collided(Transport &t, Extras &extras) {
        const Particle &p = t.particle, &other = t.secondary;
        auto moves = [](const Particle &one) { return one.NP == Particle::electron && one.E > 0; };
        if (other.NP != Particle::positron && (moves(p) || moves(other))) run.scores.rest(t, p.Q);
        if (extras.EAUG > 0) run.scores.rest(t, p.Q);
        if (extras.EAUG > 0 && extras.EAUG < t.EEL) end(t, Particle::electron, extras.EAUG, p.Q), extras.EAUG = 0;
        if (extras.ELX > 0 && extras.ELX < t.EGL) end(t, Particle::photon, extras.ELX, extras.QLX), extras.ELX = 0;
    }
    bool endsAtBirth(Transport &t) {
        stopped(t);
        return true;
    }

private:
    const WeightOptions &weights() const { return run.task.options.weights; }
    void end(Transport &t, int kind, double E, double Q) {
        Particle p = t.particle;
        p.NP = kind, p.E = E, p.Q = Q;
        run.scores.stopped(t, p);
    }
};

template <class Kind, bool fields> struct BarrierCharged : BarrierStep<Kind> {
    explicit BarrierCharged(BarrierHistories &run, const ShellOptions &K, const ShellOptions &L)
        : BarrierStep<Kind>(run) {
        this->DSMPER = run.task.options.DSMPER, this->K = K, this->L = L;
    }
    auto field(const Transport &t) const {
        if constexpr (fields)
            return this->run.task.fields[std::size_t(t.particle.NZ)];
        else
            return NoField{};
    }
    bool confined(const Transport &t, double range) const { return this->run.confines(t, range); }
    /// An X-ray may start behind planes that the particle has not been seen to reach yet.
    void emitted(Transport &, Particle &ray) {
        auto behind = [&](const std::vector<double> &planes, int reached) {
            return std::max(reached, int(std::lower_bound(planes.begin(), planes.end(), ray.Z) - planes.begin()));
        };
        ray.NZI = behind(this->run.task.ZRI, ray.NZI), ray.NZD = behind(this->run.task.ZRD, ray.NZD);
    }
    /// A knocked out electron leaves a positive charge.
    void collide(Transport &t, const Medium &medium) {
        Kind::collide(t, medium);
        const Particle &p = t.particle;
        if (p.NP == Particle::electron && t.secondary.NP != Particle::photon && p.E > 0) this->run.scores.rest(t, p.Q);
    }
};

/// Electrons and positrons as a task wants them.
struct WeightedElectron : ElectronPolicy {
    using ElectronPolicy::ElectronPolicy;
    const WeightOptions *weights = nullptr;
    double annihilated = 0; // weight of the positrons whose charge the last collision left

    void beforeStep(Transport &t) { splitCharged(*weights, t); }
    void collide(Transport &t, const Medium &medium) { annihilated = collideByWeight(*weights, t, medium); }
};
template <bool fields> struct BarrierElectron : BarrierCharged<WeightedElectron, fields> {
    explicit BarrierElectron(BarrierHistories &run)
        : BarrierCharged<WeightedElectron, fields>(run, run.task.options.K, run.task.options.L) {
        this->weights = &run.task.options.weights;
    }
    void collide(Transport &t, const Medium &medium) {
        BarrierCharged<WeightedElectron, fields>::collide(t, medium);
        if (this->annihilated > 0) this->run.scores.rest(t, this->annihilated);
    }
};

} // namespace

int BarrierHistories::photon(Transport &t) { return photonStep(BarrierPhoton(*this), t); }

int BarrierHistories::electron(Transport &t) {
    return task.fields.empty() ? electronStep(BarrierElectron<false>(*this), t)
                               : electronStep(BarrierElectron<true>(*this), t);
}

int BarrierHistories::proton(Transport &t) {
    const SimulationOptions &o = task.options;
    return task.fields.empty() ? protonStep(BarrierCharged<ProtonPolicy, false>(*this, o.protonK, o.protonL), t)
                               : protonStep(BarrierCharged<ProtonPolicy, true>(*this, o.protonK, o.protonL), t);
}
