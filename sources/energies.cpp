#include "sources/energies.h"
#include <cmath>

/// How a task file's two kinds of spectra are asked for and logged.
struct SpectrumWords {
    int least; // number of their values
    const char *title, *wanted, *count, *beyond, *first, *last, *width;
};
static constexpr SpectrumWords bars{1,
                                    "===== СПЕКТР ИСТОЧНИКА ЗАДАН ГИСТОГРАММОЙ",
                                    "число интервалов спектра NES",
                                    "-Число интервалов f(E) NES=",
                                    "NES > N_MAX= ",
                                    "------Emin IST3G - EGR(MeV) =",
                                    "------Emax IST3G - EMAX(MeV) =",
                                    "------DEE(MeV) ="},
    points{2,
           "===== СПЕКТР ИСТОЧНИКА ЗАДАН ФУНКЦИЕЙ",
           "число точек спектра NES",
           "- Число точек f(E) NES=",
           "NES > ",
           "------Emin IST3 - EGR=",
           "------Emax IST3 - EMAX=",
           "------DEE IST3="};

/// Whether a source particle weighs as much as the whole histogram counts.
static bool readWeightMark(CheckedRecords &block) {
    const int NQ0 = block.value<int>("признак веса источника NQ0");
    block.log.line("---Признак веса источника NQ0=", NQ0);
    block.log.line(" Eсли NQ0=0, НАЧАЛЬНЫЙ ВЕС ЧАСТИЦ ИСТ-КА ВВОДИТ САМ IST3G (Q0)");
    block.log.line(" Eсли NQ0=1, ВЫЧИСЛЯЕТ ПРИ НОРМИРОВКЕ ЗАДАННОГО СПЕКТРА");
    return NQ0 > 0;
}

void Energies::readWidth(CheckedRecords &block) {
    FWHM = block.value("ширина линии на половине высоты FWHM (МэВ)");
    block.must(FWHM >= 0, "FWHM < 0", "ширина линии на половине высоты FWHM не может быть меньше 0", FWHM);
    SIGMA = FWHM / 2.355;
}

int Energies::readSpectrum(CheckedRecords &block, double &Q0) {
    Log &log = block.log;
    const bool curve = kind != histogram;
    const SpectrumWords &words = curve ? points : bars;
    log.line(words.title);
    const int NES = block.value<int>(words.wanted);
    log.line(words.count, NES);
    block.must(NES >= words.least && NES <= room, NES < words.least ? "NES МАЛО!" : words.beyond + std::to_string(room),
               std::string(words.wanted) + " должно быть от " + std::to_string(words.least) + " до " +
                   std::to_string(room),
               NES);
    const std::vector<double> E = block.ascending("энергии спектра E (МэВ)", curve ? NES : NES + 1);
    const int line = block.in.lineRead();
    log.line("-----Энергии E(MeV):");
    log.write(given, E);
    block.must(E[0] >= 0, "E < 0", "энергии спектра не могут быть меньше 0", E[0]);
    const std::vector<double> f = block.values("значения спектра f(E)", NES);
    log.line("-----Входные данные f(E):");
    log.write(given, f);
    spectrum = Distribution(E, f);
    block.check(spectrum.drawable(), "f(E) не может быть меньше 0 или везде равно 0");

    NSW = block.value<int>("признак источника NSW");
    log.line("---Признак источника NSW=", NSW);
    log.line(" Eсли NSW=0, то аналоговое моделирование энергии");
    log.line(" Eсли NSW=1, то из равномерного распр-я с весом");
    if (curve) {
        log.line(" Eсли NSW=2, то из экспоненциального распр-я с весом");
        block.must(NSW >= 0 && NSW <= 2, "Неверно NSW", "признак источника NSW должен быть от 0 до 2", NSW);
    }
    const bool weighted = !curve && readWeightMark(block);
    if (!weighted) block.mustWeigh(Q0);
    log.line(words.first, E.front());
    log.line(words.last, E.back());
    log.line(words.width, spectrum.width());
    if (curve) log.line("-Интеграл от f(E)dE =", spectrum.area);
    log.line("   E[MeV]    w(E)[1/MeV]      F(E)");
    for (std::size_t i = 0; i < E.size(); ++i)
        log.write(normalised, E[i], i < f.size() ? spectrum.density[i] : 0, spectrum.F[i]);
    if (curve) {
        if (NSW == 2) readExponent(block);
        return line;
    }
    log.line("Площадь под гистограммой (число частиц) =", spectrum.area);
    if (weighted) {
        Q0 = counted = spectrum.area;
        log.line(" НАЧАЛЬНЫЙ ВЕС ЧАСТИЦ Q0 =", Q0);
    }
    log.line(std::string(41, '-'));
    return line;
}

void Energies::readExponent(CheckedRecords &block) {
    ANSW2 = block.value("показатель экспоненты ANSW2");
    block.must(ANSW2 > 0, "ANSW2 МАЛО! (ANSW2 > 0)", "показатель экспоненты ANSW2 должен быть больше 0", ANSW2);
    const std::vector<double> &E = spectrum.x;
    const double AE1 = std::exp(-ANSW2 * E.front()), AE2 = std::exp(-ANSW2 * E.back()), ADE = AE1 - AE2;
    block.log.line(" для NSW=2 ANSW2,AE1,AE2,ADE,SNSW2:", ANSW2, AE1, AE2, ADE, ADE / (spectrum.width() * ANSW2));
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
