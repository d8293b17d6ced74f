#include "labs/bremsstrahlung/task.h"
#include "constants/units.h"
#include "labs/bremsstrahlung/filter.h"
#include "physics/hard_collisions.h"
#include "platform/files/stop.h"
#include "scoring/report.h"

namespace {

const OptionTexts texts{.DSMPER = "",
                        .NFOT = "Признак усреднения фотоэффекта (0-нет, 1-вперед, 2-назад, 3-все):",
                        .NTORM = "",
                        .NZON = "",
                        .NZVR = "",
                        .QGR = "Min вес частиц, до кот-го строятся их траектории, и min вклад в спектр:",
                        .layer = ""};

void readTarget(CheckedRecords &in, BremsstrahlungTask &task, const Matter &matter) {
    Log &log = in.log;
    ZoneGrid &grid = task.grid;
    log.line("BREMSSTR_GEFU) Данные для геометрии");
    grid.LZ = in.value<int>("число слоёв LZ"), grid.LR = 1;
    log.line("----Число слоёв по Z: LZ=", grid.LZ);
    in.check(grid.LZ >= 1 && grid.LZ <= 100, "Число слоёв LZ должно быть от 1 до 100");
    log.line("----Число колец по R LR= 1");
    log.line("----Число зон по Z и R LT =", grid.zones());
    readLayers(in, grid.LZ, grid.ZG, {"----Толщины слоев по Z [см]:", "--Координаты границ по Z [см]:"});
    grid.RG = {}, grid.RG[2] = in.value("радиус барьера (см)");
    log.line("----Радиус барьера [см]=", grid.RG[2]);
    in.check(grid.RG[2] > 0 && std::isfinite(grid.RG[2]), "Радиус барьера должен быть больше 0");
    std::vector<int> flags = in.values<int>("признаки неаналогового моделирования ТИ в слоях NOAN_TI", grid.LZ);
    log.line("-Признаки неаналогового моделир-я ТИ в cлоях по Z (1-ДА; 0-НЕТ)");
    log.line(flags);
    task.NOAN_TI = {0};
    for (int flag : flags) task.NOAN_TI.push_back(flag >= 1);
    readSubstances(in, grid, matter);
}

/// How the two sides are named in the log.
struct SideTexts {
    const char *heading, *ZSP, *barriers, *most, *angles, *mostAngles, *cosines;
    double sign; // of the cosines that the log shows
};
constexpr SideTexts forwardTexts{" ДАННЫЕ для спектров ВПЕРЕД",
                                 "ZSPB",
                                 " Число барьеров для сп. ВПЕРЕД NZB=",
                                 " MAX число барьеров для сп. ВПЕРЕД =",
                                 " Число углов tet для сп. ВПЕРЕД NTB=",
                                 " MAX число углов вперед =",
                                 " Значения COS(tet):",
                                 1},
    backwardTexts{" ДАННЫЕ для спектров НАЗАД",
                  "ZSPN",
                  " Число барьеров для сп. НАЗАД NZN=",
                  " MAX число барьеров для сп. НАЗАД =",
                  " Число углов tet для сп. НАЗАД NTN=",
                  " MAX число углов назад =",
                  " Значения COS(180-tet):",
                  -1};

SpectrumSide readSide(CheckedRecords &in, const ZoneGrid &grid, const SideTexts &words) {
    Log &log = in.log;
    SpectrumSide side;
    auto sine = [](double degrees) {
        double value = std::sin(degrees * degree);
        return std::abs(value) < 1e-5 ? 0 : value;
    };
    auto count = [&](const char *text, const char *mostText, int most) {
        int n = in.value<int>(text);
        if (n > most) log.line(mostText, most);
        in.check(n >= 0 && n <= most, text + std::to_string(n) + ", можно от 0 до " + std::to_string(most));
        log.line(text, n);
        return n;
    };
    log.line("============================");
    log.line(words.heading);
    const int barriers = count(words.barriers, words.most, SpectrumSide::mostBarriers);
    side.ZSP = readPlanes(in, barriers, grid, "толщины барьеров " + std::string(words.ZSP) + " (см)");
    for (double &Z : side.ZSP) {
        if (std::abs(Z - grid.length()) <= 1e-8) Z = grid.length();
        in.check(Z <= grid.length(), "Барьер для спектров толще мишени");
    }
    logNumbers(log, " Толщины этих барьеров (см):", side.ZSP);
    const int directions = count(words.angles, words.mostAngles, SpectrumSide::mostDirections);
    std::vector<double> sines, cosines;
    auto tell = [&](const std::vector<double> &angles, const char *sinText, const char *cosText, double sign) {
        sines.clear(), cosines.clear();
        for (double angle : angles) sines.push_back(sine(angle)), cosines.push_back(sign * Bins::cosine(angle));
        logNumbers(log, sinText, sines), logNumbers(log, cosText, cosines);
    };
    side.TET = in.values("углы tet (град)", directions);
    logNumbers(log, " Значения углов tet (град):", side.TET);
    for (double angle : side.TET) in.check(angle >= 0 && angle < 90, "Углы tet должны быть от 0 до 90 град, без 90");
    tell(side.TET, " Значения SIN(tet):", words.cosines, words.sign);
    side.FI = in.values("углы fi (град), по одному на каждый угол tet", directions);
    logNumbers(log, " Значения углов fi(град) для соотв-х углов tet:", side.FI);
    tell(side.FI, " Значения SIN(fi):", " Значения COS(fi):", 1);
    log.line("============================");
    return side;
}

void readSpectra(CheckedRecords &in, BremsstrahlungTask &task) {
    Log &log = in.log;
    log.line("    !!! НЕ МЕНЕЕ 1 БАРЬЕРА ДЛЯ СПЕКТРОВ ВПЕРЕД ИЛИ НАЗАД !!!");
    const int NPR = in.value<int>("признак вычисления спектров NPR");
    log.line(" Признак вычисления спектров NPR =", NPR);
    log.line("1- спектр только НАЗАД,2- только ВПЕРЕД,3- ВПЕРЕД и НАЗАД");
    in.check(NPR >= 1 && NPR <= 3, "NPR должно быть 1, 2 или 3");
    task.back = NPR & 1, task.ahead = NPR & 2;
    if (task.ahead) task.forward = readSide(in, task.grid, forwardTexts);
    if (task.back) task.backward = readSide(in, task.grid, backwardTexts);
    task.ES = readEnergies(in, {.NFE = "NES", .ESP_MIN = "ESMIN", .DE_SP = "DESP", .FE = "ES", .andFirst = false});
}

void readOptions(CheckedRecords &in, BremsstrahlungTask &task) {
    Log &log = in.log;
    SimulationOptions &options = task.options;
    logBoundaryShare(log, options.DSMPER, "        0.1 <= DSMPER <= 1.");
    options.NEPG = readPhotonEnd(in);
    readShells(in, options);
    readPhotoabsorption(in, options.weights, texts);
    readPhotonSplitting(in, options.weights);
    readAnnihilation(in, options.weights, false);
    log.line("==================================================");
    logStoreLimits(log);
    readWeightFloor(in, options, texts);
    task.NPE = task.NPG = 1; // electrons and photons always have results
    log.line("Признак вычисления интегр-х хар-к позитронов NPOZ =", task.NPOZ = in.value<int>("признак NPOZ"));
    log.line("Признак вычисления интегр-х хар-к протонов NPROT =", task.NPROT = in.value<int>("признак NPROT"));
}

/// The spectra get the photons that electrons above EEL send out; all of these are harder than EBR.
void checkThresholds(Log &log, const BremsstrahlungTask &task, const Transport &t) {
    const double EBR = t.matter.EBR;
    if (t.EEL > EBR || std::count(task.NOAN_TI.begin(), task.NOAN_TI.end(), 0) == std::ssize(task.NOAN_TI)) return;
    const std::string trouble =
        "Emin траекторий электронов(EEL) < Eпор торм. изл. (EBR)\nувеличивай EEL  или уменьшай EBR";
    lines(log, {"####### ОШИБКА! #######", "      EEL < EBR"});
    log.line(" EEL(МэВ)=", t.EEL, ", EBR(МэВ)=", EBR);
    log.line(trouble);
    throw LabStop(trouble); // the user chose EEL in a dialog: no line of the task is wrong
}

/// What the hard collisions that send out bremsstrahlung add up to, cm2/g, with the atoms' share Z(Z+1)/A taken out.
void logRadiation(Log &log, const Bins &ES, const Transport &t) {
    constexpr int rows = 100;
    const double most = std::min(t.matter.EMAX, ES.last());
    rule(log, '=', 72);
    log.line("  EA, MэB     Значения   коэффициента   Sbr(прибл)/[Z*(Z+1)/A]");
    log.line("                  ( д л я  п е р в ы х  п я т и  в е щ е с т в )");
    for (int l = 0; l < rows; ++l) {
        std::vector<double> row{t.EEL * std::pow(most / t.EEL, double(l) / (rows - 1))};
        for (int NB = 1; NB <= 5; ++NB) {
            const double atoms = t.matter.constants.mixture[2][NB - 1];
            row.push_back(atoms > 0 ? SBE(t, t.matter[NB], row[0]).radiation / atoms : 0);
        }
        log.write("(1P,E11.4,5E12.4)", row);
    }
    rule(log, '=', 72);
}

} // namespace

BremsstrahlungTask::BremsstrahlungTask(RecordReader &reader, const std::filesystem::path &radionuclideBase,
                                       Transport &t)
    : matter(t.matter) {
    Log &log = t.log;
    CheckedRecords in{reader, log, "BREMSSTR_GEFU"};
    readTarget(in, *this, matter);
    log.line("Данные для функционалов");
    ZRI = readIntegralPlanes(in, grid, LastPlane::added, "ГPAHИЦЫ БAPЬEPOB ДЛЯ ИHTЕГРАЛЬНЫХ РЕЗУЛЬТАТОВ (см):");
    ZRI_G = massDepths(ZRI, grid, matter);
    logNumbers(log, " ГPAHИЦЫ БAPЬEPOB ДЛЯ ИHTEГPАЛЬНЫХ РЕЗУЛЬТАТОВ (г/см^2):", ZRI_G);
    readSpectra(in, *this);
    TRFILTR = readFilter(in, ES, matter);
    fields = readFields(in, grid.zones());
    run = readRun(in);
    SUBST_COLOUR = readColours(in, matter, 17);
    in.routine = "BREMSSTR_BD";
    readOptions(in, *this);
    readSource(in, forward.ZSP, radionuclideBase, t);
    checkThresholds(log, *this, t);
    ZRI_RO = planesInRanges(ZRI, grid, *source, matter, log);
    logRadiation(log, ES, t);
}
