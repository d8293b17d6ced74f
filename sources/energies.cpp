#include "sources/energies.h"
#include <cmath>

void Energies::readSpectrum(CheckedRecords &block, double &Q0) {
    Log &log = block.log;
    bool bars = kind == histogram;
    log.line(bars ? "===== СПЕКТР ИСТОЧНИКА ЗАДАН ГИСТОГРАММОЙ" : "===== СПЕКТР ИСТОЧНИКА ЗАДАН ФУНКЦИЕЙ");
    int NES = block.value<int>(bars ? "число интервалов спектра NES" : "число точек спектра NES");
    log.line(bars ? "-Число интервалов f(E) NES=" : "- Число точек f(E) NES=", NES);
    block.check(NES <= room, (bars ? "NES > N_MAX= " : "NES > ") + std::to_string(room));
    block.check(NES >= (bars ? 1 : 2), "NES МАЛО!");
    std::vector<double> E = block.ascending("энергии спектра E (МэВ)", bars ? NES + 1 : NES);
    log.line("-----Энергии E(MeV):");
    log.write(given, E);
    block.check(E[0] >= 0, "E < 0");
    std::vector<double> f = block.values("значения спектра f(E)", NES);
    log.line("-----Входные данные f(E):");
    log.write(given, f);
    spectrum = Distribution(E, f);
    block.check(spectrum.drawable(), "f(E) отрицательно или равно 0");

    NSW = block.value<int>("признак источника NSW");
    log.line("---Признак источника NSW=", NSW);
    log.line(" Eсли NSW=0, то аналоговое моделирование энергии");
    log.line(" Eсли NSW=1, то из равномерного распр-я с весом");
    if (!bars) log.line(" Eсли NSW=2, то из экспоненциального распр-я с весом");
    block.check(bars || (NSW >= 0 && NSW <= 2), "Неверно NSW");
    int NQ0 = 0;
    if (bars) {
        NQ0 = block.value<int>("признак веса источника NQ0");
        log.line("---Признак веса источника NQ0=", NQ0);
        log.line(" Eсли NQ0=0, НАЧАЛЬНЫЙ ВЕС ЧАСТИЦ ИСТ-КА ВВОДИТ САМ IST3G (Q0)");
        log.line(" Eсли NQ0=1, ВЫЧИСЛЯЕТ ПРИ НОРМИРОВКЕ ЗАДАННОГО СПЕКТРА");
    }
    log.line(bars ? "------Emin IST3G - EGR(MeV) =" : "------Emin IST3 - EGR=", E.front());
    log.line(bars ? "------Emax IST3G - EMAX(MeV) =" : "------Emax IST3 - EMAX=", E.back());
    log.line(bars ? "------DEE(MeV) =" : "------DEE IST3=", spectrum.width());
    if (!bars) log.line("-Интеграл от f(E)dE =", spectrum.area);
    log.line("   E[MeV]    w(E)[1/MeV]      F(E)");
    for (std::size_t i = 0; i < E.size(); ++i)
        log.write(normalised, E[i], i < f.size() ? spectrum.density[i] : 0, spectrum.F[i]);
    if (bars) log.line("Площадь под гистограммой (число частиц) =", spectrum.area);
    if (NQ0 > 0) {
        Q0 = spectrum.area;
        log.line(" НАЧАЛЬНЫЙ ВЕС ЧАСТИЦ Q0 =", Q0);
    }
    if (bars) log.line(std::string(41, '-'));
    if (!bars && NSW == 2) {
        ANSW2 = block.value("показатель экспоненты ANSW2");
        block.check(ANSW2 > 0, "ANSW2 МАЛО! (ANSW2 > 0)");
        double AE1 = std::exp(-ANSW2 * E.front()), AE2 = std::exp(-ANSW2 * E.back()), ADE = AE1 - AE2;
        log.line(" для NSW=2 ANSW2,AE1,AE2,ADE,SNSW2:", ANSW2, AE1, AE2, ADE, ADE / (spectrum.width() * ANSW2));
    }
}

double Energies::draw(Random &random, double &WIST) const {
    WIST = 1;
    switch (kind) {
    case mono: return E0;
    case line: {
        if (SIGMA / E0 < 1e-6) return E0;
        double E, second;
        do { // no energy below zero
            random.normalPair(E, second);
            E = E0 + SIGMA * E;
        } while (E <= 0);
        return E;
    }
    default: break;
    }
    if (NSW < 1) return spectrum.draw(random);
    double first = spectrum.x.front(), width = spectrum.width(), E;
    if (kind == histogram || NSW == 1) {
        E = first + width * random.RANDD();
        WIST = width * spectrum.densityAt(E);
    } else { // density ANSW2 exp(-ANSW2 (E - first)) / share
        double share = -std::expm1(-ANSW2 * width);
        E = std::min(first - std::log1p(-share * random.RANDD()) / ANSW2, spectrum.x.back());
        WIST = spectrum.densityAt(E) * share / ANSW2 * std::exp(ANSW2 * (E - first));
    }
    return E;
}
