#include "tests/pencil_beam.h"

PencilBeam::PencilBeam(const Matter &matter, const Task &task)
    : HistoryLab{cylinder}
    , t(matter, random, log)
    , task(task)
    , random(task.seed)
    , tally(std::size_t(1 + task.slabs + 24)) {
    cylinder.LZ = task.layers, cylinder.LR = task.rings;
    for (int i = 1; i <= task.layers; ++i) cylinder.ZG[std::size_t(i) + 1] = task.thickness * i / task.layers;
    for (int i = 1; i <= task.rings; ++i) cylinder.RG[std::size_t(i) + 1] = task.radius * i / task.rings;
    cylinder.HOMEP.assign(std::size_t(cylinder.zones()) + 1, task.substance);
    t.EGL = t.EPL = task.cutoff;
    t.EEL = task.localElectrons ? 1e30 : task.cutoff;
}

void PencilBeam::run() {
    if (auto trouble = runHistories(*this, t)) throw *trouble;
}

bool PencilBeam::emit(Transport &) {
    if (t.emitted > 0) return false;
    t.particle = {};
    t.particle.NP = task.kind;
    t.particle.E = task.energy;
    return true;
}

void PencilBeam::depositAt(double Z, double energy) {
    tally.add(0, energy);
    if (task.slabs > 1) {
        int slab = std::clamp(int(Z / task.thickness * task.slabs), 0, task.slabs - 1);
        tally.add(std::size_t(1 + slab), energy);
    }
}

void PencilBeam::depositAlong(double Z, double Z1, double energy) {
    double from = std::min(Z, Z1), to = std::max(Z, Z1), depth = task.thickness / task.slabs;
    if (task.slabs == 1 || to <= from) return depositAt(from, energy);
    for (double end; from < to; from = end) {
        end = std::min(to, depth * (std::floor(from / depth * (1 + 1e-12)) + 1));
        depositAt((from + end) / 2, energy * (end - from) / std::abs(Z1 - Z));
    }
}

int PencilBeam::photon(Transport &) { return photonStep(PencilStep<PhotonPolicy>(*this), t); }

int PencilBeam::electron(Transport &) { return electronStep(ChargedPencilStep<ElectronPolicy>(*this), t); }

int PencilBeam::proton(Transport &) { return protonStep(ChargedPencilStep<ProtonPolicy>(*this), t); }

/// The next slab is out of reach.
bool PencilBeam::confines(const Particle &p, double range) const {
    if (task.everyStep || task.slabs == 1) return !task.everyStep;
    double depth = task.thickness / task.slabs, within = p.Z - depth * std::floor(p.Z / depth);
    return within > range && within + range < depth;
}

/// The weaker particle is followed first. An electron that ends where it starts need not wait in a store for that.
void PencilBeam::store(Transport &) {
    Particle &now = t.particle;
    if (now.NP == Particle::electron && now.E < t.EEL) {
        depositAt(now.Z, now.E * now.Q);
        now = t.secondary;
        t.PEN = true;
        return;
    }
    depositAt(now.Z, ZAS_SN(t));
}
