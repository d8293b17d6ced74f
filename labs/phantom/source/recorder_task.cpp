#include "labs/phantom/source/recorder_task.h"
#include "constants/units.h"
#include "labs/phantom/source/recorded_beam.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "sources/checked_records.h"
#include <algorithm>
#include <cmath>

static constexpr double near = 1e-9; // cm
static const std::string rule(52, '='), line(45, '-'), shortLine(29, '-');

RecorderTask::RecorderTask(RecordReader &reader, int NP_ISTDAT, std::span<const double> ZP, double XY_MAX,
                           const std::filesystem::path &folder, Log &log)
    : NP_ISTDAT(NP_ISTDAT) {
    CheckedRecords in{reader, log, "PHANTOM_ISTDAT"};
    log.line(rule);
    log.line("PHANTOM_ISTDAT)  БУДЕТ СОЗДАН ФАЙЛ ПЛОСКОГО ИСТОЧНИКА");
    std::string name = trimmed(part(reader.line("имя файла источника"), 0, 20));
    in.require(!name.empty(), "ОШИБКА! Нет имени файла источника");
    nam_istdat = storedBelow(folder, name);
    log.line("ИМЯ  nam_istdat: ", nam_istdat.string());
    tit_istdat = part(reader.line("заголовок файла источника"), 0, 80);
    log.line("ЗАГОЛОВОК  tit_istdat: ", tit_istdat);
    log.line(line);
    log.line(NP_ISTDAT == 1 ? "После заполнения файла ПИ расчет будет закончен"
                            : "После заполнения файла ПИ расчет будет продолжен");
    log.line(line);
    readPlane(in, ZP);
    readArea(in, XY_MAX);
    readParticles(in);
    readBins(in);
    log.line(rule);
    logBins(log);
}

void RecorderTask::readPlane(CheckedRecords &in, std::span<const double> ZP) {
    in.read("записанные частицы: зона, плоскость Z (мм), площадь", NZON_ISTDAT, Z_ISTDAT, NTYP_PI);
    in.log.line("Номер зоны по Z NZON_ISTDAT=", NZON_ISTDAT);
    in.log.line("Место области по Z Z_ISTDAT(мм)=", Z_ISTDAT);
    Z_ISTDAT *= mm;
    auto NZ = std::size_t(std::max(NZON_ISTDAT, 0));
    in.require(NZ >= 1 && NZ < ZP.size() && Z_ISTDAT >= ZP[NZ - 1] - near && Z_ISTDAT <= ZP[NZ] + near,
               "!!!ОШИБКА! Z кордината ПИ не в заданной зоне! ИСПРАВЬ!");
    for (std::size_t face : {NZ - 1, NZ})
        if (std::fabs(Z_ISTDAT - ZP[face]) <= near) Z_ISTDAT = ZP[face];
    before = Z_ISTDAT == ZP[NZ - 1] ? NZON_ISTDAT - 1 : NZON_ISTDAT;
}

void RecorderTask::readArea(CheckedRecords &in, double XY_MAX) {
    in.log.line("Тип площади ПИ (0-круг,1- прямоугольник)=", NTYP_PI);
    in.require(NTYP_PI == circle || NTYP_PI == rectangle, "ОШИБКА! Неверен тип площади ПИ");
    if (NTYP_PI == circle) {
        R_ISTDAT = in.value("записанные частицы: радиус круга (мм)");
        in.log.line("Радиус области по R R_ISTDAT(мм)=", R_ISTDAT);
        R_ISTDAT *= mm;
        in.require(R_ISTDAT > 0, "ОШИБКА! Радиус области должен быть больше 0");
        return;
    }
    in.read("записанные частицы: полуразмеры X и Y (мм)", DX, DY);
    in.log.line("Размеры DX, DY прямоугольного ПИ(мм):", DX, DY);
    DX *= mm, DY *= mm;
    in.require(std::max(DX, DY) <= XY_MAX + near, "ОШИБКА! Размеры площади ПИ выходят за размеры зоны");
    in.require(DX > 0 && DY > 0, "ОШИБКА! Размеры площади ПИ должны быть больше 0");
}

/// How many particles are kept, and which.
void RecorderTask::readParticles(CheckedRecords &in) {
    Log &log = in.log;
    in.read("записанные частицы: сколько и какие", NPR_MAX, NP_PART);
    NPR_MAX = std::max<std::int64_t>(NPR_MAX, 0);
    log.line("MAX число частиц в источнике =", NPR_MAX);
    log.line(shortLine);
    logRoom(log, "Источнику", std::size_t(NPR_MAX));
    log.line(shortLine);
    constexpr const char *kept[] = {"Сохраняем только фотоны NP_PART=",
                                    "Сохраняем только электроны NP_PART=",
                                    "Сохраняем только позитроны NP_PART=",
                                    "Сохраняем только протоны NP_PART=",
                                    "Сохраняем только электроны+позитроны NP_PART=",
                                    "Сохраняем все частицы NP_PART="};
    in.require(NP_PART >= 0 && NP_PART <= 5, "ОШИБКА! Неверен NP_PART");
    log.line(kept[NP_PART], NP_PART);

    in.read("EMAX_SP, EMING_SP, EMINE_SP (МэВ) и TET_POR", EMAX_SP, EMING_SP, EMINE_SP, TET_POR);
    log.line("MAX энергия всех спектров(МэВ) EMAX_SP=", EMAX_SP);
    log.line("MIN энергия спектров фотонов(МэВ) EMING_SP=", EMING_SP);
    log.line("MIN энергия спектров e- e+ p(МэВ) EMINE_SP=", EMINE_SP);
    log.line("MAX угол teta записываемых частиц (град) =", TET_POR);
    log.line("Пороговое значение COS(TET_POR) =", std::cos(TET_POR * degree));
    in.require(EMAX_SP > std::max(EMING_SP, EMINE_SP), "ОШИБКА! EMAX_SP должна быть больше EMING_SP и EMINE_SP");
    in.require(TET_POR > 0 && TET_POR <= 180, "ОШИБКА! Неверен TET_POR");
}

void RecorderTask::readBins(CheckedRecords &in) {
    Log &log = in.log;
    auto bins = [&](const char *label, int n, int most, const char *trouble, double from, double to) {
        log.line(label, n);
        if (n > most) log.line(trouble, most);
        in.require(n <= most, std::string(trouble) + " " + std::to_string(most));
        in.require(n >= 1, "ОШИБКА! Нет интервалов: " + std::string(label) + std::to_string(n));
        std::vector<double> bounds;
        for (int i = 0; i <= n; ++i) bounds.push_back(from + i * ((to - from) / n));
        return Bins(bounds);
    };
    int NING_SP = 0, NINE_SP = 0, NIN_UG = 0;
    in.read("числа интервалов NING_SP, NINE_SP, NIN_UG", NING_SP, NINE_SP, NIN_UG);
    constexpr const char *manyE = "ОШИБКА! Число интервалов спектра больше MAX=";
    photons = bins("Число интервалов спектра фотонов NING_SP=", NING_SP, 400, manyE, EMING_SP, EMAX_SP);
    charged = bins("Число интервалов спектра e- e+ p NINE_SP=", NINE_SP, 400, manyE, EMINE_SP, EMAX_SP);
    angles = bins("Число интервалов углового распред-я частиц   NIN_UG=", NIN_UG, 100,
                  "ОШИБКА! Число интервалов углового распр. больше MAX=", 0, TET_POR);
    if (NTYP_PI == circle) {
        radii = bins("Число интервалов радиального распред-я частиц NIN_RAD=", in.value<int>("число NIN_RAD"), 100,
                     "ОШИБКА! Число интервалов радиального распр. больше MAX=", 0, R_ISTDAT);
        return;
    }
    int NINX_PI = 0, NINY_PI = 0;
    in.read("числа интервалов NINX_PI, NINY_PI и NP_SQPI", NINX_PI, NINY_PI, NP_SQPI);
    log.line("Число интервалов  по X и Y площади прямоуг. ист.:", NINX_PI, NINY_PI);
    x = bins("NINX_PI=", NINX_PI, 1000, "ОШИБКА! Число интервалов распр-я по X больше MAX=", -DX, DX);
    y = bins("NINY_PI=", NINY_PI, 1000, "ОШИБКА! Число интервалов распр-я по Y больше MAX=", -DY, DY);
    log.line("Признак создания поверхностного распределения ПИ NP_SQPI=", NP_SQPI);
    log.line("NP_SQPI: -1 не создаем, 0 для фотонов, 1 элект-в, 2 позит-в, 3 протонов");
    in.check(NP_SQPI <= 4, "Неверно NP_SQPI");
}

void RecorderTask::logBins(Log &log) const {
    auto show = [&](
                    const char *label, const Bins &bins, double (*value)(double) = [](double bound) { return bound; }) {
        std::vector<double> values;
        for (double bound : bins) values.push_back(value(bound));
        log.line(label);
        log.write("(7(1P,E11.3))", values);
    };
    show("Границы интервалов спектра фотонов (МэВ):", photons);
    show("Границы интервалов спектров заряж-х частиц (МэВ):", charged);
    show("Границы интервалов угловых распределений (град):", angles);
    show("Границы интервалов угловых распределений (COS):", angles, [](double U) { return std::cos(U * degree); });
    if (NTYP_PI == circle) return show("Границы интервалов радиальных распределений (см):", radii);
    show("Границы интервалов распределений по X (см):", x);
    show("Границы интервалов распределений по Y (см):", y);
}

bool RecorderTask::keeps(int NP) const { return belongs(NP, NP_PART); }

bool RecorderTask::drawsSurface(int NP) const { return belongs(NP, NP_SQPI); }
