#include "labs/phantom/results/scoring.h"

static std::size_t cellsOfLayer(const PhantomTask &task) {
    return task.layer.NP_XYEPART < 0 ? 0 : std::size_t(task.detector.NX_DET) * std::size_t(task.detector.NY_DET);
}

PhantomScores::PhantomScores(const PhantomTask &task)
    : sums(zones + std::size_t(task.phantom.LZ) + 1)
    , cells(task.detector ? task.detector.cells() : 0)
    , together(task.detector ? CellSums(task.detector, task.regions) : CellSums())
    , layerCells(cellsOfLayer(task))
    , layerSpectrum(std::size_t(task.layer.E_XY.count()))
    , task(task)
    , focalCell(task.focalCell().value_or(std::size_t(-1))) {
    if (task.source->NSW > 0) sums.weigh(weights);
    if (const std::size_t particles = task.source->repeatsAfter())
        for (RepeatingTally *tally : {&sums, &cells, &together.sums})
            tally->repeatAfter(particles, task.source->replays());
}

void PhantomScores::deposit(const Particle &p, double energy, bool inCell) {
    sums.add(zones + std::size_t(p.NZ), energy);
    if (inBeamDetector(p)) sums.add(beam, energy);
    if (inCell && task.detector.holds(p)) cells.add(task.detector.cell(Phantom::positionOf(p)), energy);
}

void PhantomScores::depositAlong(const Particle &p, const Particle &end, double energy, bool inCells) {
    sums.add(zones + std::size_t(p.NZ), energy);
    if (inBeamDetector(p)) sums.add(beam, energy);
    if (inCells) averageAlong(p, end, energy);
}

void PhantomScores::averageAlong(const Particle &p, const Particle &end, double energy) {
    if (!task.detector.holds(p)) return;
    task.detector.cross(Phantom::positionOf(p), Phantom::positionOf(end),
                        [&](std::size_t cell, double share) { cells.add(cell, share * energy); });
}

void PhantomScores::left(const Particle &p) {
    Side side = p.NZ == -1 ? backward : p.NZ == -2 ? forward : aside;
    Group group = p.NP == Particle::photon ? photons : p.NP == Particle::proton ? protons : electrons;
    sums.add(escape(side, group), p.E * p.Q);
}

void PhantomScores::fall(Particle &p, const Particle &end) {
    const LayerParticles &layer = task.layer;
    const MainDetector &detector = task.detector;
    if (!layer.counts(p.NP) || p.TAG1 >= 1 || !detector.holds(p)) return;
    double plane = detector.ZDET1 + (layer.NZ_XYEPART - 1) * detector.DZ_DET(), ahead = plane - p.Z;
    constexpr double onPlane = 1e-5; // cm
    if (end.Z <= plane || ahead < -onPlane || (ahead < 0 && layer.NZ_XYEPART > 1)) return;
    double share = std::clamp(ahead / (end.Z - p.Z), 0., 1.);
    Position at{p.X + share * (end.X - p.X), p.Y + share * (end.Y - p.Y), detector.ZDET1};
    layerCells.add(detector.cell(at), p.Q);
    if (const int i = layer.E_XY.find(p.E + share * (end.E - p.E)); i >= 0) layerSpectrum.add(std::size_t(i), p.Q);
    p.TAG1 += 1;
}

void PhantomScores::keep() {
    cells.keep([&](std::size_t cell, double energy) {
        together.add(cell, energy);
        if (cell == focalCell) sums.add(focus + std::size_t(task.rotation.NU_ROT), energy);
    });
    together.keep();
    double inZones = 0;
    for (int NZ = 1; NZ <= task.phantom.LZ; ++NZ) inZones += sums.history(zones + std::size_t(NZ));
    sums.add(deposited, inZones);
    sums.keep(), layerCells.keep(), layerSpectrum.keep();
}

void PhantomScores::discard() { sums.discard(), cells.discard(), layerCells.discard(), layerSpectrum.discard(); }
