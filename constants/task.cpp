#include "constants/task.h"
#include "constants/tables.h"
#include "platform/files/records.h"
#include "tables/absorption_edges.h"
#include <cmath>

void setLowestAngularEnergies(Task &task) {
    for (auto &substance : task.substances) {
        // Below these energies the screened elastic moments of heavy elements do not exist.
        int Z = substance.ZMAX();
        double lowest = Z <= 75 ? 0.01 : Z <= 80 ? 0.0125 : Z <= 85 ? 0.015 : Z <= 90 ? 0.02 : 0.025;
        if (double(1.249f) * task.EMI > lowest) lowest = 1.25 * task.EMI;
        substance.EMIGS = lowest >= task.EMAGS ? double(0.95f) * task.EMAGS : lowest;
    }
}

std::string faultOf(const Substance &s) {
    std::string in = "Вещество " + s.name + ": ";
    if (s.elements.empty()) return in + "нет элементов";
    if (!(s.RO > 0 && s.RO <= highestDensity)) return in + "плотность должна быть больше 0 и не больше 30 г/см3";
    double edges = 0, shares = 0;
    for (auto [Z, A, share] : s.elements) {
        if (!(Z >= 1 && Z <= 100) || Z != std::floor(Z)) return in + "атомный номер должен быть от 1 до 100";
        if (!(A >= 1 && A < 300)) return in + "атомная масса должна быть от 1 до 300";
        if (!(share > 0)) return in + "доля элемента должна быть больше 0";
        edges += tables::absorption_edges[int(Z) - 1][1], shares += share;
    }
    if (!(shares >= 0.95 && shares <= 1.05)) // rounded ones pass
        return in + "сумма весовых долей должна быть 1, а получается " + formatted("(F6.4)", shares);
    if (edges > edgeRoom) return in + "больше " + std::to_string(edgeRoom) + " краев поглощения фотонов";
    return {};
}

std::string faultOf(const Task &task) {
    if (task.substances.empty()) return "Не задано ни одного вещества";
    if (task.substances.size() > substanceRoom) return "Веществ больше 25";
    std::size_t slots = 0;
    for (auto &s : task.substances) {
        if (auto fault = faultOf(s); !fault.empty()) return fault;
        if ((slots += s.elements.size()) > slotRoom) return "Элементов во всех веществах больше 100";
        if (!(s.EMIGS > task.EMI && s.EMIGS < task.EMAGS))
            return "Вещество " + s.name + ": EMIGS должна лежать между Emin и EMAGS";
    }
    if (!(task.EMI / 0.005 >= 0.9999)) return "Emin должна быть не меньше 0.005 MeV";
    if (!(task.EMI < task.EM && task.EM <= 1e6)) return "Emin должна быть меньше Emax";
    if (!(1.25 * task.EMI <= task.EMAGS && task.EMAGS <= task.EM)) return "Emax слишком близка к Emin";
    if (!(task.EB >= 0.0009999 && task.EBR >= 0.0009999)) return "Eion и Erad должны быть не меньше 0.001 MeV";
    if (!(task.EMI_MU >= 0.001 && task.EMI_MU < task.EMA_MU)) return "Emin мюонов должна быть меньше Emax мюонов";
    if (!(float(task.EBPAR_MU) >= 2.044f)) return "Ecut muon pair должна быть не меньше 2.044 MeV";
    return {};
}
