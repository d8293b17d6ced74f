#include "scoring/air.h"
#include "physics/energy_index.h"
#include "physics/particle.h"
#include "tables/air_mu.h"
#include "tables/air_muen.h"
#include "tables/air_stopping.h"
#include <array>

namespace {

/// Straight lines between the points of a table, which every crossing of a plane asks for.
class Lines {
public:
    template <std::size_t N> Lines(const double (&energies)[N], const double (&values)[N])
        : index(energies)
        , least(energies[0])
        , most(energies[N - 1]) {
        for (std::size_t i = 0; i + 1 < N; ++i)
            rows.push_back({energies[i], values[i], (values[i + 1] - values[i]) / (energies[i + 1] - energies[i])});
    }
    double operator()(double E) const {
        E = std::clamp(E, least, most);
        const auto &[from, value, slope] = rows[std::size_t(index(E))];
        return value + slope * (E - from);
    }

private:
    EnergyIndex index;
    double least, most;
    std::vector<std::array<double, 3>> rows;
};

const Lines absorption(tables::air_muen[0], tables::air_muen[1]);
const Lines attenuation(tables::air_muen[0], tables::air_mu[0]);
const Lines stopping[] = {{tables::air_stopping[0], tables::air_stopping[Particle::electron]},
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
