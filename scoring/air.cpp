#include "scoring/air.h"
#include "physics/particle.h"
#include "shell/numerics/interpolation.h"
#include "tables/air_muen.h"
#include "tables/air_stopping.h"

static double value(double E, const auto &energies, const auto &values) {
    return *LINTX(std::clamp(E, energies[0], energies[std::size(energies) - 1]), energies, values);
}

double MUEN_AIR(double E) { return value(E, tables::air_muen[0], tables::air_muen[1]); }

double leftInAir(int NP, double E, double way) {
    const auto &stopping = tables::air_stopping;
    double most = std::min(E, 1000.),
           left = NP == Particle::photon ? most * MUEN_AIR(most) : value(most, stopping[0], stopping[NP]);
    return std::min(E, left * way);
}
