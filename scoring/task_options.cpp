#include "scoring/task_options.h"

namespace {

/// As `require`, with the reader's name before the fault if it has one.
void demand(CheckedRecords &in, bool sound, const std::string &fault) {
    in.require(sound, in.routine.empty() ? fault : in.routine + ")" + fault);
}

/// A mark from `least` to `most`.
void checkMark(CheckedRecords &in, int mark, int least, int most, const std::string &name) {
    if (mark >= least && mark <= most) return;
    const std::string found = std::to_string(mark), fault = "*** ОШИБКА! Неверно " + name + "=" + found;
    in.log.line(in.routine.empty() ? fault : in.routine + ")" + fault);
    in.in.fail("признак " + name + " должен быть от " + std::to_string(least) + " до " + std::to_string(most) +
               ", а стоит " + found);
}

/// Numbers of zones or layers as flags, one for each from 1 on.
std::vector<char> readFlags(CheckedRecords &in, int count, int most, const char *heading, const char *beyond,
                            const char *flags) {
    std::vector<int> numbers = in.values<int>(heading, count);
    in.log.line(heading);
    in.log.write("(10I5)", numbers);
    std::vector<char> flagged(std::size_t(most) + 1);
    for (int n : numbers) {
        demand(in, n <= most, beyond + freeLine(" n=", n));
        demand(in, n >= 1, "*** ОШИБКА! Номер меньше 1:" + freeLine(" n=", n));
        flagged[std::size_t(n)] = 1;
    }
    in.log.line(flags);
    in.log.write("(10I5)", std::vector<int>(flagged.begin() + 1, flagged.end()));
    return flagged;
}

} // namespace

void logBoundaryShare(Log &log, double DSMPER, const char *range) {
    log.line("Доля отрезка при пересечении границы зоны DSMPER=", DSMPER);
    log.line(range);
    log.line("Уменьшение DSMPER увеличивает время счета");
}

void logShell(Log &log, const ShellTexts &texts, int on, int mode) {
    log.line(texts.flag);
    log.line(texts.flagName, on);
    log.line(texts.method);
    log.line(texts.methodName, mode);
}

double readBoundaryShare(CheckedRecords &in, const char *range, double least) {
    const double DSMPER = in.value("доля отрезка у границы зоны DSMPER");
    logBoundaryShare(in.log, DSMPER, range);
    demand(in, DSMPER <= 1, "*** ОШИБКА! DSMPER > 1");
    demand(in, DSMPER >= least, "*** ОШИБКА! СЛИШКОМ МАЛО DSMPER!");
    if (DSMPER < 0.25) in.log.line("*** ВНИМАНИЕ! DSMPER < 0.25");
    return DSMPER;
}

int readPhotonEnd(CheckedRecords &in) {
    const int NEPG = in.value<int>("признак поглощения фотонов NEPG");
    in.log.line("Признак поглощения фотонов при E<EGL (0-нет, 1-да) NEPG=", NEPG);
    return NEPG;
}

void readShells(CheckedRecords &in, SimulationOptions &options) {
    struct {
        ShellOptions &shell;
        ShellTexts texts;
    } const records[] = {{options.K,
                          {"Признак ионизации К-об эл-ми(поз-ми) (0-нет,1-да):", "*** NIEK=",
                           "Метод ионизации К об-ки (0-аналог-й,1-анал. оср.):", "*** NKMTD="}},
                         {options.L,
                          {"Признак ионизации L-об эл-ми(поз-ми)(0-нет,1-да):", "*** NIEL=",
                           "Метод ионизации L об-ки (0-аналог-й,1-анал. оср.):", "*** NLMTD="}},
                         {options.protonK,
                          {"Признак ионизации К об-ки протонами (0-нет,1-да):", "*** NIEK_PR=",
                           "Метод ионизации К-об прот-ми(0-аналог-й,1-анал. оср.):", "*** NKMTD_PR="}},
                         {options.protonL,
                          {"Признак ионизации L об-ки протонами (0-нет,1-да):", "*** NIEL_PR=",
                           "Метод ионизации L-об прот-ми(0-аналог-й,1-анал. оср.):", "*** NLMTD_PR="}}};
    for (auto &[shell, texts] : records) {
        int on = 0;
        in.read("признак и метод ионизации оболочки", on, shell.mode);
        shell.on = on != 0;
        logShell(in.log, texts, on, shell.mode);
    }
}

void readElectronSplitting(CheckedRecords &in, WeightOptions &weights) {
    weights.MDE = weights.NMDE = 0, weights.EMDE = weights.ZRM_E = 0; // as all that a record does not give
    in.read("ветвление электронов MDE, NMDE, EMDE, ZRM_E", weights.MDE, weights.NMDE, weights.EMDE, weights.ZRM_E);
    in.log.line("Колич-во электронов(позит-в) при ветвлении MDE=", weights.MDE);
    in.log.line("Признак ветвления эл-в (1-вперед, 2-назад, 3-все)");
    in.log.line("*** NMDE=", weights.NMDE);
    in.log.line("Граничная энергия ветвления эл-в EMDE(МэВ)=", weights.EMDE);
    in.log.line("Граница расщ-я по Z. Ветвл. элек. с Z>ZRM_E(см)=", weights.ZRM_E);
    if (weights.MDE > 0) checkMark(in, weights.NMDE, 1, 3, "NMDE");
}

void readPhotonSplitting(CheckedRecords &in, WeightOptions &weights) {
    weights.MDG = weights.NMDG = 0, weights.EMDG = weights.ZRM_G = 0;
    in.read("ветвление фотонов MDG, NMDG, EMDG, ZRM_G", weights.MDG, weights.NMDG, weights.EMDG, weights.ZRM_G);
    in.log.line("Колич-во фотонов при ветвлении MDG=", weights.MDG);
    in.log.line("Признак ветвления фот-в (1-вперед, 2-назад, 3-все)");
    in.log.line("*** NMDG=", weights.NMDG);
    in.log.line("Граничная энергия ветвления фот-в EMDG(МэВ)=", weights.EMDG);
    in.log.line("Граница расщ-я по Z фот-в. Ветвл-е с Z>ZRM_G(см)=", weights.ZRM_G);
    if (weights.MDG > 0) checkMark(in, weights.NMDG, 1, 3, "NMDG");
}

void readPhotoabsorption(CheckedRecords &in, WeightOptions &weights, const OptionTexts &texts) {
    weights.NFOT = in.value<int>("признак усреднения фотоэффекта NFOT");
    in.log.line(texts.NFOT);
    in.log.line("*** NFOT=", weights.NFOT);
    checkMark(in, weights.NFOT, 0, 3, "NFOT");
}

void readBremsstrahlung(CheckedRecords &in, WeightOptions &weights, const OptionTexts &texts) {
    weights.NTORM = 0, weights.ETORM = weights.WR_MAX = 0;
    in.read("усреднение тормозного излучения NTORM, ETORM, WR_MAX", weights.NTORM, weights.ETORM, weights.WR_MAX);
    in.log.line(texts.NTORM);
    in.log.line("*** NTORM=", weights.NTORM);
    in.log.line("Энергия, выше которой усредняем ТИ ETORM=", weights.ETORM);
    in.log.line("Коэффициент увеличения вероятность ТИ (1< WR_MAX <=10) WR_MAX=", weights.WR_MAX);
    checkMark(in, weights.NTORM, 0, 3, "NTORM");
    demand(in, weights.NTORM == 0 || weights.WR_MAX > 1, "****** WR_MAX МАЛО! < 1");
    demand(in, weights.NTORM == 0 || weights.WR_MAX <= 10, "****** WR_MAX ВЕЛИКО! > 10");
}

void readAnnihilation(CheckedRecords &in, WeightOptions &weights, bool withNTORM) {
    weights.NANNIH = in.value<int>("признак аннигиляции на лету NANNIH");
    in.log.line("Признак учета аннигиляции на лету NANNIH=", weights.NANNIH);
    for (const char *text :
         {"NANNIH: 0- аналоговое моделирование, 1- неаналоговое модел.",
          "      (в каждой точке столкновения позитрона с весом),", "2- отключение аннигиляции на лету."})
        in.log.line(text);
    if (withNTORM) in.log.line("    !!! 1 работает только вместе с NTORM > 0 !!!");
    checkMark(in, weights.NANNIH, 0, 2, "NANNIH");
    constexpr const char *chosen[] = {"### NANNIH=0- аналоговое моделирование аннигиляции на лету",
                                      "### NANNIH=1- аналитическое усредн. аннигиляции на лету",
                                      "### NANNIH=2- отключение аннигиляциионного излучения на лету"};
    in.log.line(chosen[weights.NANNIH]);
}

void logStoreLimits(Log &log) {
    constexpr int limit = 50, room = ParticleStore::room;
    log.line(" Число массивов основного накопителя SN, после заполнения которых");
    log.line(" выдается предупреждение =", limit);
    log.line(" MAX число массивов основного накопителя =", room);
    log.line(" Число массивов дополнительного накопителя, после заполнения которых");
    log.line(" выдается предупреждение =", limit);
    log.line(" MAX число массивов дополнительного накопителя =", room);
}

void readAveragedZones(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts) {
    int NZON = in.value<int>("число зон с аналитическим усреднением NZON");
    in.log.line(texts.NZON);
    in.log.line("*** NZON=", NZON);
    demand(in, NZON <= grid.zones(), "*** ОШИБКА! NZON > ЧИСЛА ЗОН!");
    if (NZON > 0)
        weights.NZPR = readFlags(in, NZON, grid.zones(), "ЗОНЫ:", "*** ОШИБКА! Номер зоны > ЧИСЛА ЗОН!", "NZPR:");
}

void readForcedLayers(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts) {
    int NZVR = in.value<int>("число слоёв с вынужденным рассеянием NZVR");
    in.log.line(texts.NZVR);
    in.log.line("*** NZVR=", NZVR);
    if (NZVR <= 0) return;
    if (!weights.NZPR.empty())
        in.log.line("*ОШИБКА! УЖЕ ЗАДАНО АНАЛИТИЧЕКОЕ УСРЕДНЕНИЕ ПОГЛОЩ-Й ЭНЕРГИИ ФОТОНОВ(NZPR>0)!");
    in.require(weights.NZPR.empty(), "НЕ ПРИМЕНЯТЬ вместе анал. уср. и вынужд. расс.!");
    demand(in, NZVR <= grid.LZ, "*** ОШИБКА! NZVR > ЧИСЛА СЛОЕВ по Z!");
    weights.NPRZ = readFlags(in, NZVR, grid.LZ, "СЛОИ по Z:", "*** ОШИБКА! Номер слоя > ЧИСЛА СЛОЕВ!", "NPRZ:");
}

void readStretchedPath(CheckedRecords &in, WeightOptions &weights, const ZoneGrid &grid, const OptionTexts &texts) {
    in.log.line("=========== НЕаналоговое моделир-е пробега фотонов");
    in.read("неаналоговый пробег NOAN, IZ_NOAN, A_NOAN", weights.NOAN, weights.IZ_NOAN, weights.A_NOAN);
    in.log.line("NOAN- признак неаналогового моделир-я пробега фотонов (0-нет, 1-ДА)");
    in.log.line("*** NOAN =", weights.NOAN);
    in.log.line("IZ_NOAN- номер зоны по Z, где неан. мод. проб. фотонов IZ_NOAN=", weights.IZ_NOAN);
    in.log.line("Коэффициент уменьшения сечения (0<= A_NOAN <=0.9) A_NOAN=", weights.A_NOAN);
    if (weights.NOAN > 0) {
        demand(in, weights.A_NOAN <= 0.9, "****** A_NOAN ВЕЛИКО! (> 0.9)");
        demand(in, weights.A_NOAN >= 0, "*** ОШИБКА! A_NOAN < 0");
        demand(in, weights.IZ_NOAN >= 1 && weights.IZ_NOAN <= grid.LZ, "*** ОШИБКА! Неверный номер слоя IZ_NOAN");
    }
    in.log.line(texts.layer);
    in.log.line(" НЕ ИСПОЛЬЗОВАТЬ ВМЕСТЕ С АНАЛИТИЧЕСКИМ УСРЕДНЕНИЕМ ПОГЛОЩЕННОЙ ЭНЕРГИИ");
    in.log.line("        НЕ ИСПОЛЬЗОВАТЬ ВМЕСТЕ С ВЫНУЖДЕННЫМ РАССЕЯНИЕМ");
    if (weights.NOAN <= 0) return;
    const std::string together = "*** ОШИБКА! НЕ использовать вместе НЕаналоговое моделирование пробега";
    in.require(weights.NPRZ.empty(), together + " и Вынужденное рассеяние");
    in.require(weights.NZPR.empty(), together + " и Аналитическое усреднение поглощенной энергии");
}

void readWeightFloor(CheckedRecords &in, SimulationOptions &options, const OptionTexts &texts) {
    options.QGR = in.value("наименьший вес частиц QGR");
    in.log.line(texts.QGR);
    in.log.line("*** QGR=", options.QGR);
    demand(in, options.QGR <= 1, "*** ОШИБКА! QGR > 1.!");
    demand(in, options.QGR >= 0, "*** ОШИБКА! QGR < 0");
}

void logViewWindow(Log &log, const ZoneGrid &grid) {
    log.line("---Размер окна для геометрии и траекторий (см)");
    log.line("     По x:", 0., grid.length());
    log.line("     По y:", grid.radius(), -grid.radius());
}
