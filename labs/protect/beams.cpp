#include "labs/protect/beams.h"
#include "platform/files/log.h"
#include "scoring/air.h"
#include "shell/numerics/interpolation.h"
#include "tables/air_attenuation.h"
#include "tables/attenuation.h"
#include "tables/buildup_cn.h"
#include "tables/buildup_fe.h"
#include "tables/buildup_pb.h"
#include "tables/eb_sc.h"
#include "tables/layer_correction.h"
#include "tables/s_sc.h"
#include "tables/tissue_absorption.h"
#include "tables/xr_esp1.h"
#include "tables/xr_esp2.h"
#include "tables/xr_ssp1.h"
#include "tables/xr_ssp2.h"
#include <cmath>

const std::array<ShieldMaterial, 3> shieldMaterials = {{{"pb", "СВИНЕЦ", "СВИНЦА", "СВИНЕЦ [11.34 г/см3]", 11.34},
                                                        {"fe", "ЖЕЛЕЗО", "ЖЕЛЕЗА", "ЖЕЛЕЗО [7.86 г/см3]", 7.86},
                                                        {"cn", "БЕТОН", "БЕТОНА", "БЕТОН [2.35 г/см3]", 2.35}}};

namespace {

template <std::size_t N, std::size_t M> std::vector<double> column(const double (&table)[N][M], std::size_t c) {
    std::vector<double> values;
    for (auto &row : table) values.push_back(row[c]);
    return values;
}

struct Curve {
    std::vector<double> x, y;
    double operator()(double at) const { return LINTX(at, x, y).value(); }
};

constexpr double depths[17] = {0, 0.5, 1, 2, 3, 4, 5, 6, 7, 8, 10, 15, 20, 25, 30, 35, 40}; // mean free paths

struct Buildup {
    std::vector<double> energies;
    std::vector<std::vector<double>> factors; // by energy and depth
    template <std::size_t N> explicit Buildup(const double (&table)[N][18]) {
        for (auto &row : table) energies.push_back(row[0]), factors.emplace_back(row + 1, row + 18);
    }
    double operator()(double E, double depth) const {
        return LINTXY(E, std::min(depth, 40.), energies, depths, factors).value_or(1);
    }
};

/// Tables of one shield material.
struct Shield {
    Curve lnMu; // over ln E: straight lines between the energies would make shields up to 11 % too thin
    Buildup buildup;
    Curve layer;
    double mu(double E) const { return std::exp(lnMu(std::log(E))); } // cm2/g
};

Curve logarithms(std::size_t material) {
    Curve curve{column(tables::attenuation, 2 * material), column(tables::attenuation, 2 * material + 1)};
    for (auto *values : {&curve.x, &curve.y})
        for (double &value : *values) value = std::log(value);
    return curve;
}

Curve layerCorrection(std::size_t material) {
    return {column(tables::layer_correction, 0), column(tables::layer_correction, material + 1)};
}

const Shield &shield(int NB) {
    static const Shield shields[] = {{logarithms(0), Buildup(tables::buildup_pb), layerCorrection(0)},
                                     {logarithms(1), Buildup(tables::buildup_fe), layerCorrection(1)},
                                     {logarithms(2), Buildup(tables::buildup_cn), layerCorrection(2)}};
    return shields[NB - 1];
}

const Curve airMu{column(tables::air_attenuation, 0), column(tables::air_attenuation, 1)};
const Curve airAbsorption{column(tables::air_attenuation, 0), column(tables::air_attenuation, 2)};
const Curve tissueAbsorption{column(tables::tissue_absorption, 0), column(tables::tissue_absorption, 1)};

constexpr double doseRate = 3.6e11; // MeV/g an electron and sr at 1 m -> uGy/h for 1 mA

/// Energy that a photon leaves in a gram per cm2 of fluence, MeV cm2/g.
double kerma(const Curve &absorption, double E) { return std::min(E, absorption(E) * E); }

/// Calls each(middle of the interval, photons in it).
template <class Each> void forIntervals(const PhotonSpectrum &s, Each each) {
    for (std::size_t j = 0; j < s.photons.size(); ++j)
        if (s.photons[j] > 0) each((s.bounds[j] + s.bounds[j + 1]) / 2, s.photons[j]);
}

double passed(double depth) { return depth < 65 ? std::exp(-depth) : 0; }

} // namespace

void logShieldTables(Log &log, int NB) {
    const Shield &material = shield(NB);
    auto values = [](std::vector<double> logarithms) {
        for (double &value : logarithms) value = std::exp(value);
        return std::vector<float>(logarithms.begin(), logarithms.end());
    };
    log.line("* Энергии коэфф ослабл(МэВ) ES:", values(material.lnMu.x));
    log.line("* Коэфф ослабл(см2/г) SS:", values(material.lnMu.y));
    log.line("*Толщины в ДСП для ФН :", std::span(depths));
    log.line("*Энергии для ФН (МэВ):", material.buildup.energies);
    log.line("*ФН:");
    for (std::size_t i = 0; i < material.buildup.energies.size(); ++i) {
        log.line("----E =", material.buildup.energies[i]);
        log.line(material.buildup.factors[i]);
    }
}

PhotonSpectrum tubeSpectrum(int NSP, bool scattered) {
    const auto &bounds = scattered ? tables::xr_esp2[NSP - 1] : tables::xr_esp1[NSP - 1];
    const auto &values = scattered ? tables::xr_ssp2[NSP - 1] : tables::xr_ssp1[NSP - 1];
    PhotonSpectrum s{{bounds[0]}, {}, 100};
    for (std::size_t j = 1; bounds[j] > 0; ++j) {
        s.bounds.push_back(bounds[j]);
        s.photons.push_back(values[j - 1] * (bounds[j] - bounds[j - 1]));
    }
    return s;
}

PhotonSpectrum filteredTube(int NSP, bool scattered, double PP) {
    const PhotonSpectrum tube = tubeSpectrum(NSP, false);
    if (PP >= 1) return scattered ? tubeSpectrum(NSP, true) : tube;
    constexpr double mc2 = 0.511; // MeV
    const double Emax = tube.bounds.back(), output = airDoseRate(tube);
    const Shield &iron = shield(2);

    auto behindFilter = [&](PhotonSpectrum s, double thickness, bool sentBack) { // g/cm2
        for (std::size_t j = 0; j < s.photons.size(); ++j) {
            double E = (s.bounds[j] + s.bounds[j + 1]) / 2;
            // A scattered photon passed the filter before, with at most the energy of one that came straight back.
            if (sentBack) E = 2 * E < mc2 ? std::min(E / (1 - 2 * E / mc2), Emax) : Emax;
            s.photons[j] *= std::exp(-iron.mu(E) * thickness) / PP;
        }
        return s;
    };
    double thin = 0, thick = -std::log(PP) / iron.mu(Emax); // the hardest photons pass it best
    for (int step = 0; step < 40; ++step) {
        const double middle = (thin + thick) / 2;
        (airDoseRate(behindFilter(tube, middle, false)) > output ? thin : thick) = middle;
    }
    return behindFilter(tubeSpectrum(NSP, scattered), thin, scattered);
}

PhotonSpectrum scatteredBremsstrahlung(int number) {
    const auto &bounds = tables::eb_sc[number - 1];
    const auto &weights = tables::s_sc[number - 1];
    return {{std::begin(bounds), std::end(bounds)}, {std::begin(weights), std::end(weights)}, 0, true};
}

double airDoseRate(const PhotonSpectrum &spectrum) {
    double sum = 0;
    forIntervals(spectrum, [&](double E, double photons) {
        sum += photons * passed(airMu(E) * spectrum.air * airDensity) * kerma(airAbsorption, E);
    });
    return sum * doseRate;
}

BehindShield behindShield(const PhotonSpectrum &spectrum, int NB, double thickness) {
    const Shield &material = shield(NB);
    double dose = 0, number = 0, energy = 0;
    forIntervals(spectrum, [&](double E, double photons) {
        double depth =
            thickness > 0 ? material.mu(E) * shieldMaterials[std::size_t(NB) - 1].density * thickness / 10 : 0;
        double through = photons * passed(depth + airMu(E) * spectrum.air * airDensity);
        double B = depth > 0 && E >= 0.01 ? material.buildup(E, depth) : 1;
        if (spectrum.layerCorrection && depth > 0 && E > 0.5) B *= material.layer(E);
        dose += through * B * kerma(tissueAbsorption, E);
        number += through, energy += through * E;
    });
    return {dose * doseRate, number > 0 ? energy / number : 0};
}

BeamNomogram beamNomogram(const PhotonSpectrum &spectrum, int NB, const double (&axis)[70][3],
                          const NomogramRules &rules) {
    std::vector<double> thickness = column(axis, std::size_t(NB) - 1), K;
    std::vector<BehindShield> behind;
    auto coefficient = [=, C = rules.C](double dose) { return dose > 0 ? C / dose : HUGE_VAL; };
    for (double d : thickness) {
        behind.push_back(behindShield(spectrum, NB, d));
        K.push_back(coefficient(behind.back().dose));
    }
    auto at = [=](double d) { return coefficient(behindShield(spectrum, NB, d).dose); };
    return {behind, Nomogram(rules, thickness, K, at)};
}
