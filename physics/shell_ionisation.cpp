#include "physics/shell_ionisation.h"
#include "physics/relaxation.h"
#include "platform/files/log.h"
#include <cmath>
#include <string>

namespace {

struct Atoms {
    int n = 0;
    double weight = 1; // of each
};

/// The atoms that are ionised where `mean` are expected.
Atoms drawNumber(double mean, int mode, Random &random) {
    if (mode > 0) return {1, mean};
    if (mode == 0 && mean < 1e-7) return {};
    double r = random.RANDD();
    if (r <= 1 - mean) return {}; // nearly always, and without an exponential
    double term = std::exp(-mean);
    int n = 0;
    for (r -= term; r > 0 && n < 100; r -= term) term *= mean / ++n;
    return {n, 1};
}

using SlotColumn = double[gridPoints][slotRoom];

/// The element that was hit, in proportion to the cross-sections of its shell; elements below the atomic number `from`
/// have none.
const AbsorbingElement &chooseElement(Transport &t, const Medium &medium, const SlotColumn &table, int first) {
    const auto &elements = medium.elements;
    const Column &grid = t.matter.constants.TABE[0];
    std::size_t row = std::size_t(t.matter.gridIndex(t.particle.E)), slot = std::size_t(first - 1);
    double part = (t.particle.E - grid[row]) / (grid[row + 1] - grid[row]);
    auto share = [&](std::size_t k) {
        return table[row][slot + k] + part * (table[row + 1][slot + k] - table[row][slot + k]);
    };
    double sum = 0;
    for (std::size_t k = 0; k < elements.size(); ++k) sum += share(k);
    double drawn = t.random.RANDD() * sum;
    std::size_t last = 0;
    for (std::size_t k = 0; k < elements.size(); ++k) {
        if (share(k) <= 0) continue;
        last = k;
        if ((drawn -= share(k)) <= 0) break;
    }
    return elements[last];
}

/// What the constants tell of the ionisation of one shell.
struct Shell {
    SlotColumn Constants::*electron, Constants::*proton; // cross-sections
    ShellIndex Constants::*index;
    double ElementShells::*energy; // that it costs
};
constexpr Shell kShell{&Constants::kShellElectron, &Constants::kShellProton, &Constants::kShell, &ElementShells::EK},
    lShell{&Constants::lShellElectron, &Constants::lShellProton, &Constants::lShell, &ElementShells::EgL};

struct Ionised : Atoms {
    const AbsorbingElement *element = nullptr;
};

/// The atoms whose shell a step empties: of one element, and no more than the lost energy can pay for.
Ionised ionise(Transport &t, const Medium &medium, const Shell &shell, int mode, double mean, double available) {
    auto [n, weight] = drawNumber(mean, mode, t.random);
    if (n == 0) return {};
    const Constants &c = t.matter.constants;
    const SlotColumn &table = c.*(t.particle.NP == Particle::proton ? shell.proton : shell.electron);
    const AbsorbingElement &element = chooseElement(t, medium, table, (c.*shell.index).first[medium.NB - 1]);
    const double energy = element.shells ? element.shells->*shell.energy : 0;
    if (energy <= 0 || energy < t.EGL || t.particle.E < 1.01 * energy) return {};
    return {{std::min(n, int(available / energy)), weight}, &element};
}

} // namespace

ShellRays IEK(Transport &t, const Medium &medium, int mode, double mean, double available) {
    const Ionised atoms = ionise(t, medium, kShell, mode, mean, available);
    if (atoms.n == 0) return {};
    const ElementShells &s = *atoms.element->shells;
    const double Q = atoms.n * atoms.weight * t.particle.Q;
    FilledK k = fillK(s, atoms.element->Z, t.random);
    ShellRays rays{.EKX = k.EKX, .QK = k.EKX > 0 ? Q : 0};
    if (k.emptyL > 0 && available >= s.EgL * k.emptyL)
        if (int photons = fillL(s, k.emptyL, t.random)) rays.ELX = s.EgL, rays.QL = photons * Q;
    return rays;
}

ShellRays IEL(Transport &t, const Medium &medium, int mode, double mean, double available) {
    const Ionised atoms = ionise(t, medium, lShell, mode, mean, available);
    if (atoms.n == 0) return {};
    const ElementShells &s = *atoms.element->shells;
    if (!fillL(s, 1, t.random)) return {};
    return {.ELX = s.EgL, .QL = atoms.n * atoms.weight * t.particle.Q};
}

void warnOfShellStore(Transport &t, const char *routine, const char *shell) {
    const ParticleStore &store = t.stores.SD;
    if (store.free() >= 0 || t.told.additionalStore >= 4) return;
    ++t.told.additionalStore;
    bool protonK = t.particle.NP == Particle::proton && shell == std::string("IEK");
    const std::string frame = ">>>>>>>>>>>>>>>>>>>>><<<<<<<<<<<<<<<<<<<<<<", margin(protonK ? 10 : 12, ' ');
    t.log.line(frame);
    t.log.line(std::string(protonK ? 5 : 6, ' ') + routine + ") " + shell + "    ВНИМАНИЕ! ");
    t.log.line("  Число массивов в доп. накопителе > MAX");
    t.log.line(margin + "MAX =", store.limit);
    t.log.line(margin + "NIST =", t.NIST);
    t.log.line(frame);
}
