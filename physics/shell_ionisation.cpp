#include "physics/shell_ionisation.h"
#include "physics/relaxation.h"
#include "platform/files/log.h"
#include <cmath>
#include <string>

namespace {

struct Ionised {
    int n = 0;         // atoms, 0 if none
    double weight = 1; // of each
};

/// `mean` ionisations are expected.
Ionised drawNumber(double mean, int mode, Random &random) {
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

/// No more atoms than the lost energy can ionise.
int affordable(int n, double available, double edge) { return std::min(n, int(available / edge)); }

} // namespace

ShellRays IEK(Transport &t, const Medium &medium, int mode, double mean, double available) {
    auto [n, weight] = drawNumber(mean, mode, t.random);
    if (n == 0) return {};
    const Constants &c = t.matter.constants;
    const SlotColumn &table = t.particle.NP == Particle::proton ? c.kShellProton : c.kShellElectron;
    const AbsorbingElement &element = chooseElement(t, medium, table, c.kShell.first[medium.NB - 1]);
    if (!element.shells) return {};
    const ElementShells &s = *element.shells;
    n = affordable(n, available, s.EK);
    if (s.EK < t.EGL || t.particle.E < 1.01 * s.EK || n == 0) return {};

    FilledK k = fillK(s, element.Z, t.random);
    ShellRays rays{.EKX = k.EKX, .QK = k.EKX > 0 ? n * weight * t.particle.Q : 0};
    if (k.emptyL > 0 && available >= s.EgL * k.emptyL)
        if (int photons = fillL(s, k.emptyL, t.random)) rays.ELX = s.EgL, rays.QL = photons * n * weight * t.particle.Q;
    return rays;
}

ShellRays IEL(Transport &t, const Medium &medium, int mode, double mean, double available) {
    auto [n, weight] = drawNumber(mean, mode, t.random);
    if (n == 0) return {};
    const Constants &c = t.matter.constants;
    const SlotColumn &table = t.particle.NP == Particle::proton ? c.lShellProton : c.lShellElectron;
    const AbsorbingElement &element = chooseElement(t, medium, table, c.lShell.first[medium.NB - 1]);
    if (!element.shells || element.shells->EgL <= 0) return {};
    const ElementShells &s = *element.shells;
    n = affordable(n, available, s.EgL);
    if (s.EgL < t.EGL || t.particle.E < 1.01 * s.EgL || n == 0 || !fillL(s, 1, t.random)) return {};
    return {.ELX = s.EgL, .QL = n * weight * t.particle.Q};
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
