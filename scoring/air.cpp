#include "scoring/air.h"
#include "physics/energy_table.h"
#include "physics/particle.h"
#include "tables/air_mu.h"
#include "tables/air_muen.h"
#include "tables/air_stopping.h"

namespace {

const EnergyTable absorption(tables::air_muen[0], tables::air_muen[1]);
const EnergyTable attenuation(tables::air_muen[0], tables::air_mu[0]);
const EnergyTable stopping[] = {{tables::air_stopping[0], tables::air_stopping[Particle::electron]},
                                {tables::air_stopping[0], tables::air_stopping[Particle::positron]},
                                {tables::air_stopping[0], tables::air_stopping[Particle::proton]}};

} // namespace

double MUEN_AIR(double E) { return absorption(E); }
double MU_AIR(double E) { return attenuation(E); }

double leftInAir(int NP, double E, double way) {
    double most = std::min(E, 1000.);
    double left = NP == Particle::photon ? most * absorption(most) : stopping[NP - Particle::electron](most);
    return std::min(E, left * way);
}
