#include "labs/bremsstrahlung/filter.h"
#include "physics/photon_coefficients.h"
#include "platform/files/codepage.h"
#include "shell/numerics/interpolation.h"
#include <optional>

namespace {

/// Attenuation of one substance: straight lines up to its highest K edge, where the coefficient jumps, above it
/// parabolas, from 1 MeV on as the transport has it.
class Attenuation {
public:
    Attenuation(int NB, const Matter &matter, Log &log)
        : medium(matter[NB]) {
        const Constants &c = matter.constants;
        const auto &low = c.photonLow;
        const auto &middle = c.photonMiddle;
        const auto n = std::size_t(NB - 1);
        energy.assign(low.energy[n], low.energy[n] + low.points[n]);
        total.assign(low.total[n], low.total[n] + low.points[n]);
        for (std::size_t i = 1; middle.energy[i] <= 5.001F; ++i)
            energy.push_back(middle.energy[i]), total.push_back(middle.total[n][i]);

        auto [first, last] = c.slots(NB - 1);
        int heaviest = 0;
        for (int slot = first; slot < last; ++slot) heaviest = std::max(heaviest, int(c.element[slot][0] + 0.01));
        if (heaviest > 10) edge = elementShells(heaviest).EK;
        if (last - first == 1) {
            log.line(" Вещество простое Z =", heaviest);
            if (edge > 0) log.line("Ek(МэВ) =", edge);
        } else {
            log.line(" Вещество сложное <Z> =", medium.Z);
            log.line(" MAX Eк(МэВ) =", edge);
        }
        logNumbers(log, "ЭНЕРГИИ (МэВ):", energy);
        logNumbers(log, "СЕЧЕНИЕ (см^2/г):", total);
    }

    double operator()(double E) const {
        if (E >= 1) return SBG(E, medium).ST;
        return (E <= edge ? LINTX(E, energy, total) : NKINT(E, energy, total)).value_or(SBG(E, medium).ST);
    }

private:
    const Medium &medium;
    std::vector<double> energy, total;
    double edge = 0;
};

} // namespace

std::vector<double> readFilter(CheckedRecords &in, const Bins &ES, const Matter &matter) {
    Log &log = in.log;
    constexpr int most = 5;
    log.line("==================== ФИЛЬТР =========================");
    const int NFILTR = in.value<int>("число слоев фильтра NFILTR"), KCB = matter.constants.KCB;
    log.line(" число слоев фильтра спектров=", NFILTR);
    log.line(NFILTR > 0 ? " ФИЛЬТР ЕСТЬ!" : " ФИЛЬТРА СПЕКТРОВ НЕТ!");
    if (NFILTR <= 0) return {};
    in.check(NFILTR <= most, "В ФИЛЬТРЕ СЛОЕВ НЕ БОЛЕЕ: " + std::to_string(most));
    std::vector<int> substances = in.values<int>("номера веществ фильтра HOMEP_FILTR", NFILTR);
    log.line("HOMEPА BEЩЕСТB B СЛОЯХ ФИЛЬТРА:");
    log.line(substances);
    for (int NB : substances) {
        if (NB > KCB) log.line(" НОМЕР ВЕЩЕСТВА ФИЛЬТРА =", NB);
        in.require(NB >= 1 && NB <= KCB, "ОШИБКА! ДЛЯ ЭТОГО ВЕЩЕСТВА ФИЛЬТРА НЕТ ДАННЫХ В ФАЙЛЕ ОТ CONST!");
    }
    auto name = [&](int NB) { return from1251({matter.constants.namesb[NB - 1], 20}); };
    log.line("BEЩЕСТBА B СЛОЯХ ФИЛЬТРА:");
    for (int NB : substances) log.line(name(NB));
    std::vector<double> densities;
    for (int NB : substances) densities.push_back(matter[NB].RO);
    logNumbers(log, "ПЛOTHOCTИ ВЕЩЕСТВ В СЛОЯХ ФИЛЬТРА (г/см3):", densities);
    std::vector<double> thicknesses = in.values("толщины слоев фильтра DFILTR (см)", NFILTR);
    logNumbers(log, "---- Толщины слоев фильтра [см]:", thicknesses);
    for (double thickness : thicknesses) in.check(thickness >= 0, "Толщина слоя фильтра меньше 0");

    std::vector<double> EFILTR, sum(std::size_t(ES.count())), passes;
    for (int i = 0; i < ES.count(); ++i) EFILTR.push_back(std::max(0.001, ES.middle(i)));
    log.line("--------------------------------------");
    for (std::size_t j = 0; j < substances.size(); ++j) {
        log.line(" НОМЕР СЛОЯ ФИЛЬТРА =", j + 1);
        log.line("BEЩЕСТBО:", name(substances[j]));
        Attenuation coefficient(substances[j], matter, log);
        log.line(" E (МэВ)   SS(см^2/г)   d*SS    EXP(-d*SS)");
        for (std::size_t i = 0; i < sum.size(); ++i) {
            double SS = coefficient(EFILTR[i]), way = SS * thicknesses[j] * densities[j];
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
