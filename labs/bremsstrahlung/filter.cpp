#include "labs/bremsstrahlung/filter.h"
#include "physics/photon_coefficients.h"
#include "platform/files/codepage.h"

namespace {

void logSubstance(Log &log, const Medium &medium, const Constants &c) {
    const auto n = std::size_t(medium.NB - 1);
    auto [first, last] = c.slots(medium.NB - 1);
    int heaviest = 0;
    for (int slot = first; slot < last; ++slot) heaviest = std::max(heaviest, int(c.element[slot][0] + 0.01));
    const double edge = heaviest > 10 ? elementShells(heaviest).EK : 0;
    if (last - first == 1) {
        log.line(" Вещество простое Z =", heaviest);
        if (edge > 0) log.line("Ek(МэВ) =", edge);
    } else {
        log.line(" Вещество сложное <Z> =", medium.Z);
        log.line(" MAX Eк(МэВ) =", edge);
    }
    const auto &low = c.photonLow;
    const auto &middle = c.photonMiddle;
    std::vector<double> energy(low.energy[n], low.energy[n] + low.points[n]);
    std::vector<double> total(low.total[n], low.total[n] + low.points[n]);
    for (std::size_t i = 1; middle.energy[i] <= 5.001F; ++i)
        energy.push_back(middle.energy[i]), total.push_back(middle.total[n][i]);
    logNumbers(log, "ЭНЕРГИИ (МэВ):", energy);
    logNumbers(log, "СЕЧЕНИЕ (см^2/г):", total);
}

struct FilterLayer {
    const Medium &medium;
    std::string name;
    double thickness = 0; // cm
};

std::vector<FilterLayer> readLayers(CheckedRecords &in, const Matter &matter) {
    Log &log = in.log;
    constexpr int most = 5;
    log.line("==================== ФИЛЬТР =========================");
    const int NFILTR = in.value<int>("число слоёв фильтра NFILTR"), KCB = matter.constants.KCB;
    log.line(" число слоев фильтра спектров=", NFILTR);
    log.line(NFILTR > 0 ? " ФИЛЬТР ЕСТЬ!" : " ФИЛЬТРА СПЕКТРОВ НЕТ!");
    if (NFILTR <= 0) return {};
    in.check(NFILTR <= most, "В ФИЛЬТРЕ СЛОЕВ НЕ БОЛЕЕ: " + std::to_string(most));
    std::vector<int> substances = in.values<int>("номера веществ фильтра HOMEP_FILTR", NFILTR);
    log.line("HOMEPА BEЩЕСТB B СЛОЯХ ФИЛЬТРА:");
    log.line(substances);
    std::vector<FilterLayer> layers;
    for (int NB : substances) {
        if (NB > KCB) log.line(" НОМЕР ВЕЩЕСТВА ФИЛЬТРА =", NB);
        in.require(NB >= 1 && NB <= KCB, "ОШИБКА! ДЛЯ ЭТОГО ВЕЩЕСТВА ФИЛЬТРА НЕТ ДАННЫХ В ФАЙЛЕ ОТ CONST!");
        layers.push_back({matter[NB], from1251({matter.constants.namesb[NB - 1], 20})});
    }
    log.line("BEЩЕСТBА B СЛОЯХ ФИЛЬТРА:");
    std::vector<double> densities;
    for (const FilterLayer &layer : layers) {
        log.line(layer.name);
        densities.push_back(layer.medium.RO);
    }
    logNumbers(log, "ПЛOTHOCTИ ВЕЩЕСТВ В СЛОЯХ ФИЛЬТРА (г/см3):", densities);
    std::vector<double> thicknesses = in.values("толщины слоёв фильтра DFILTR (см)", NFILTR);
    logNumbers(log, "---- Толщины слоев фильтра [см]:", thicknesses);
    for (std::size_t j = 0; j < layers.size(); ++j) {
        in.check(thicknesses[j] >= 0, "Толщина слоя фильтра не может быть меньше 0");
        layers[j].thickness = thicknesses[j];
    }
    return layers;
}

} // namespace

std::vector<double> readFilter(CheckedRecords &in, const Bins &ES, const Matter &matter) {
    Log &log = in.log;
    const std::vector<FilterLayer> layers = readLayers(in, matter);
    if (layers.empty()) return {};
    std::vector<double> EFILTR, sum(std::size_t(ES.count())), passes;
    for (int i = 0; i < ES.count(); ++i) EFILTR.push_back(std::max(0.001, ES.middle(i)));
    log.line("--------------------------------------");
    for (std::size_t j = 0; j < layers.size(); ++j) {
        const FilterLayer &layer = layers[j];
        log.line(" НОМЕР СЛОЯ ФИЛЬТРА =", j + 1);
        log.line("BEЩЕСТBО:", layer.name);
        logSubstance(log, layer.medium, matter.constants);
        log.line(" E (МэВ)   SS(см^2/г)   d*SS    EXP(-d*SS)");
        for (std::size_t i = 0; i < sum.size(); ++i) {
            double SS = SBG(EFILTR[i], layer.medium).ST, way = SS * layer.thickness * layer.medium.RO;
            sum[i] += way;
            log.write("(1P,4E11.4)", EFILTR[i], SS, way, std::exp(-way));
        }
    }
    log.line("   ДЛЯ  ВСЕГО  ФИЛЬТРА");
    log.line(" E (МэВ)      d*SS     EXP(-d*SS)");
    for (std::size_t i = 0; i < sum.size(); ++i) {
        passes.push_back(std::exp(-sum[i]));
        log.write("(1P,3E11.4)", EFILTR[i], sum[i], passes[i]);
    }
    return passes;
}
