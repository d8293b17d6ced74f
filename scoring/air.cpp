#include "scoring/air.h"
#include "physics/particle.h"
#include "shell/numerics/power_law.h"
#include "tables/air_mu.h"
#include "tables/air_muen.h"
#include "tables/air_stopping.h"

AirTable::AirTable(std::vector<double> energies, std::vector<double> values) {
    refine(energies, values);
    index = EnergyIndex(energies), least = energies.front(), most = energies.back();
    for (std::size_t i = 0; i + 1 < energies.size(); ++i) {
        double width = energies[i + 1] - energies[i];
        rows.push_back({energies[i], values[i], width > 0 ? (values[i + 1] - values[i]) / width : 0});
    }
}

namespace {

const AirTable absorption(tables::air_muen[0], tables::air_muen[1]);
const AirTable attenuation(tables::air_muen[0], tables::air_mu[0]);
const AirTable stopping[] = {{tables::air_stopping[0], tables::air_stopping[Particle::electron]},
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
