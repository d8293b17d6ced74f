// Energy grids, stopping powers, ranges and optical ways of all charged particles.
#include "constants/bremsstrahlung.h"
#include "constants/calculation.h"
#include "constants/collision_loss.h"
#include "constants/columns.h"
#include "constants/elastic.h"
#include "constants/muons.h"
#include "constants/proton_stopping.h"
#include "shell/numerics/quadrature.h"
#include <cmath>

namespace {

constexpr double accuracy = 0.01; // of the integrals from rest to the first energy

void geometricGrid(Column &E, double lowest, double highest) {
    double ratio = std::pow(highest / lowest, 1.0 / (gridPoints - 1));
    E[0] = lowest;
    for (int i = 1; i < gridPoints - 1; ++i) E[i] = E[i - 1] * ratio;
    E[gridPoints - 1] = highest;
}

/// Gauss sum of f over an interval of the grid.
template <class F> double over(double low, double high, F f) {
    double sum = 0;
    for (auto [node, weight] : gaussRule) sum += weight * (high - low) * f(low + node * (high - low));
    return sum;
}

double hardCollisions(Lepton kind, double T, double EB) { // per unit Z/A
    return kind == Lepton::electron ? mollerCrossSection(T, EB)
                                    : bhabhaCrossSection(T, EB) + annihilationCrossSection(T);
}

/// Energy loss that counts annihilation in flight as a loss of all energy.
double annihilationLoss(Lepton kind, double T, const Absorber &a) {
    return kind == Lepton::positron ? annihilationCrossSection(T) * T * a.ZA : 0;
}

struct Leptons {
    const Absorber &absorber;
    Constants &c;
    int nb;
    Column softRadiation[2]; // loss to photons below EBR

    /// Losses and cross-sections at one energy of the grid.
    void point(int i) {
        double T = c.TABE[0][i];
        auto collisions = CIONB(T, c.EB, absorber);
        auto radiation = SBR(T, c.EBR, absorber);
        for (Lepton kind : leptons) {
            auto columns = columnsOf(kind);
            double ratio = 1, photons = 1; // of positrons to electrons
            if (kind == Lepton::positron) {
                ratio = positronRadiation(T, absorber.Z);
                if (ratio < 1 && T > c.EBR) photons = ratio * std::pow(1 - c.EBR / T, 1 / ratio - 1);
            }
            auto [total, hard] = collisions[int(kind)];
            softRadiation[int(kind)][i] = ratio * radiation.soft;
            c.electron(columns.ionLoss, nb)[i] = total;
            c.electron(columns.radiation, nb)[i] = photons * radiation.photons;
            c.electron(columns.radiativeLoss, nb)[i] = ratio * radiation.total;
            c.electron(columns.loss, nb)[i] = total - hard + ratio * radiation.soft;
            if (T <= 1000) c.electron(columns.elastic, nb)[i] = SELAST(T, absorber, kind);
        }
    }

    /// Ranges at the first energy: half of E0 over the loss there, then the integral from E0.
    void first(double E0) {
        double E = c.TABE[0][0];
        for (Lepton kind : leptons) {
            double start = 0.5 * E0 / CIONB(E0, c.EB, absorber)[int(kind)].total;
            auto inverse = [&](bool restricted) {
                return [this, kind, restricted](double T) {
                    auto collisions = CIONB(T, c.EB, absorber)[int(kind)];
                    auto radiation = SBR(T, c.EBR, absorber);
                    double ratio = kind == Lepton::positron ? positronRadiation(T, absorber.Z) : 1;
                    if (restricted) return 1 / (collisions.soft() + ratio * radiation.soft);
                    return 1 / (collisions.total + ratio * radiation.total + annihilationLoss(kind, T, absorber));
                };
            };
            c.electron(columnsOf(kind).totalRange, nb)[0] =
                start + (E > E0 ? DGAUSS(E0, E, inverse(false), accuracy) : 0);
            c.electron(columnsOf(kind).range, nb)[0] = start + (E > E0 ? DGAUSS(E0, E, inverse(true), accuracy) : 0);
        }
    }

    /// Above 1000 MeV the elastic cross-sections go on in a straight line over ln E.
    void continueElastic(Lepton kind) {
        auto &E = c.TABE[0];
        auto &elastic = c.electron(columnsOf(kind).elastic, nb);
        int beyond = 0;
        while (beyond < gridPoints && E[beyond] <= 1000) ++beyond;
        if (beyond < 3) return;
        int from = beyond - 3, to = beyond - 1;
        double slope = (elastic[to] - elastic[from]) / std::log(E[to] / E[from]);
        for (int i = beyond; i < gridPoints; ++i) elastic[i] = elastic[from] + slope * std::log(E[i] / E[from]);
    }

    /// Ranges and optical ways along the grid.
    void ways(Lepton kind) {
        auto columns = columnsOf(kind);
        auto column = [&](ElectronQuantity q) -> Column & { return c.electron(q, nb); };
        auto &E = c.TABE[0];
        for (int i = 1; i < gridPoints; ++i) {
            double h = E[i] - E[i - 1];
            for (auto [node, weight] : gaussRule) {
                auto at = [&, node = node](const Column &v) { return v[i - 1] + node * (v[i] - v[i - 1]); };
                double T = E[i - 1] + node * h, way = weight * h;
                auto [total, hard] = CIONB(T, c.EB, absorber)[int(kind)];
                double soft = at(softRadiation[int(kind)]), restricted = total - hard + soft;
                // The range of slow electrons is a little longer.
                double longer = kind == Lepton::electron && T < 3 ? 0.01 * hard : 0;
                double events = hardCollisions(kind, T, c.EB) * absorber.ZA + at(column(columns.radiation));
                column(columns.range)[i] += way / (restricted - longer);
                column(columns.totalRange)[i] +=
                    way / (total + at(column(columns.radiativeLoss)) + annihilationLoss(kind, T, absorber));
                column(columns.opticalWay)[i] += events * way / restricted;
                column(columns.opticalWayElastic)[i] += (events + at(column(columns.elastic))) * way / restricted;
            }
        }
        for (auto q : {columns.range, columns.totalRange, columns.opticalWay, columns.opticalWayElastic})
            accumulate(column(q));
    }
};

void protonPoint(Constants &c, int nb, int i, double E0, const Absorber &absorber, const ProtonStopping &stopping) {
    auto column = [&](ProtonQuantity q) -> Column & { return c.proton(q, nb); };
    auto total = [&](double T) { return stopping.loss(absorber, T); };
    auto restricted = [&](double T) { return total(T) - absorber.ZA * deltaLoss(protons, T, c.EB); };
    auto way = [](auto loss) { return [loss](double T) { return 1 / loss(T); }; };
    auto &E = c.TABP[0];
    double &totalRange = column(ProtonQuantity::totalRange)[i], &range = column(ProtonQuantity::range)[i];

    column(ProtonQuantity::ionLoss)[i] = total(E[i]);
    column(ProtonQuantity::loss)[i] = restricted(E[i]);
    if (i > 0) {
        totalRange = over(E[i - 1], E[i], way(total));
        range = over(E[i - 1], E[i], way(restricted));
        column(ProtonQuantity::opticalWay)[i] =
            over(E[i - 1], E[i], [&](double T) { return CIONSP(T, c.EB) * absorber.ZA / restricted(T); });
    } else {
        double start = 0.5 * E0 / total(E0);
        totalRange = start + (E[0] > E0 ? DGAUSS(E0, E[0], way(total), accuracy) : 0);
        range = start + (E[0] > E0 ? DGAUSS(E0, E[0], way(restricted), accuracy) : 0);
    }
}

struct MuonLoss {
    CollisionLoss collisions;
    MuonRadiation radiation;
    double total() const {
        return collisions.total + radiation.brems.total + radiation.pair.total + radiation.nuclear.total;
    }
    double restricted() const { return collisions.soft() + radiation.brems.soft + radiation.pair.soft; }
    double events() const { return radiation.brems.events + radiation.pair.events + radiation.nuclear.events; }
};

void muonPoint(Constants &c, int nb, int i, double EBPAR_MU, const Absorber &absorber) {
    constexpr double E0 = 0.5;
    MuonTables &t = c.muon;
    MuonAbsorber muonAbsorber(absorber);
    auto loss = [&](double T) {
        return MuonLoss{CIONBMU(T, c.EB, absorber), muonRadiation(T, c.EBR, EBPAR_MU, muonAbsorber)};
    };
    double T = t.energy[i];
    MuonLoss here = loss(T);
    auto &[brems, pair, nuclear] = here.radiation;
    t.ionLoss[nb][i] = here.collisions.total;
    t.bremsstrahlung[nb][i] = brems.events, t.radiativeLoss[nb][i] = brems.total;
    t.pair[nb][i] = pair.events, t.pairLoss[nb][i] = pair.total;
    t.nuclear[nb][i] = nuclear.events, t.nuclearLoss[nb][i] = nuclear.total;
    t.loss[nb][i] = here.restricted(), t.totalLoss[nb][i] = here.total();

    double &totalRange = t.totalRange[nb][i], &range = t.range[nb][i];
    if (i > 0) {
        for (auto [node, weight] : gaussRule) {
            double h = T - t.energy[i - 1], x = t.energy[i - 1] + node * h;
            MuonLoss l = loss(x);
            double events = deltaCrossSection(muons, x, c.EB) * absorber.ZA + l.events();
            totalRange += weight * h / l.total();
            range += weight * h / l.restricted();
            t.opticalWay[nb][i] += weight * h * events / l.restricted();
        }
    } else {
        auto start = CIONBMU(E0, c.EB, absorber);
        auto way = [&](double x) { return 1 / loss(x).total(); };
        auto restrictedWay = [&](double x) { return 1 / loss(x).restricted(); };
        totalRange = 0.5 * E0 / start.total + (T > E0 ? DGAUSS(E0, T, way, accuracy) : 0);
        range = 0.5 * E0 / start.soft() + (T > E0 ? DGAUSS(E0, T, restrictedWay, accuracy) : 0);
    }
}

} // namespace

void CLDP(Calculation &calculation) {
    Constants &c = calculation.c;
    const Task &task = calculation.task;
    geometricGrid(c.TABE[0], task.EMI, task.EM);
    std::copy_n(c.TABE[0], gridPoints, c.TABP[0]);
    geometricGrid(c.muon.energy, task.EMI_MU, task.EMA_MU);
    for (int i = 0; i < gridPoints; ++i) {
        double T = c.TABE[0][i];
        c.TABE[1][i] = annihilationCrossSection(T);
        c.TABE[2][i] = mollerCrossSection(T, c.EB);
        c.TABE[3][i] = bhabhaCrossSection(T, c.EB);
        c.TABP[1][i] = CIONSP(T, c.EB);
        c.muon.ionisation[i] = deltaCrossSection(muons, c.muon.energy[i], c.EB);
    }

    std::vector<Absorber> absorbers;
    for (int nb = 0; nb < c.KCB; ++nb) absorbers.emplace_back(c, nb);
    ProtonStopping stopping(absorbers, calculation.folder, calculation.log);
    std::vector<Leptons> work;
    for (int nb = 0; nb < c.KCB; ++nb) work.push_back({absorbers[nb], c, nb, {}});
    double E0 = std::min(task.EMI, 0.001);

    calculation.eachSubstanceAnd("CLDP", gridPoints, [&](int nb, int i) {
        work[nb].point(i);
        if (i == 0) work[nb].first(E0);
        protonPoint(c, nb, i, E0, absorbers[nb], stopping);
        muonPoint(c, nb, i, task.EBPAR_MU, absorbers[nb]);
    });
    for (int nb = 0; nb < c.KCB; ++nb) {
        for (Lepton kind : leptons) work[nb].continueElastic(kind), work[nb].ways(kind);
        for (auto q : {ProtonQuantity::range, ProtonQuantity::totalRange, ProtonQuantity::opticalWay})
            accumulate(c.proton(q, nb));
        for (auto *way : {c.muon.range, c.muon.totalRange, c.muon.opticalWay}) accumulate(way[nb]);
    }
}
