// The records of a source block that tell where its particles start and into which direction they fly.
#include "sources/beam.h"
#include "constants/units.h"
#include "sources/emitter.h"
#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr double rounding = 1 + 1e-12; // of lengths that are given in mm
constexpr int ringRoom = 9, alongRoom = 50;
} // namespace

void Emitter::logAxis(Log &log, const std::string &mark, const char *first) const {
    auto both = [](double angle) { // 0 where rounding leaves almost nothing
        auto whole = [](double x) { return std::fabs(x) < 1e-10 ? 0 : x; };
        return std::array{whole(std::cos(angle * degree)), whole(std::sin(angle * degree))};
    };
    log.line(first + ("teta" + mark) + ", fi" + mark + " (град.): ", teta, fi);
    log.line("COS(teta" + mark + "),SIN(teta" + mark + "): ", both(teta));
    log.line("COS(fi" + mark + "),SIN(fi" + mark + "): ", both(fi));
}

void Emitter::openCone(CheckedRecords &block, double UGR, const std::string &mark) {
    block.must(UGR >= 0 && UGR <= 180, "Неверно UGR" + mark, "угол конуса UGR" + mark + " должен быть от 0 до 180",
               UGR);
    law = Law::cone;
    cosine = std::cos(UGR * degree);
}

void Emitter::readKinds(CheckedRecords &block, const EmitterKind &kind) {
    auto number = [&](const char *name, std::size_t kinds) { return block.whole(name, 0, int(kinds) - 1); };
    NGIST = number("вид источника NGIST", kind.places.size());
    place = kind.places[std::size_t(NGIST)];
    block.must(place != Place::none, "Неверно NGIST", "такого вида источника NGIST здесь нет", NGIST);
    NUIST = number("вид направлений NUIST", kind.laws.size());
    law = kind.laws[std::size_t(NUIST)];
}

/// Places round the Z axis have no other centre.
static bool aboutAxis(Place place) {
    using enum Place;
    return place == circle || place == rings || place == innerCylinder || place == volumeRing || place == tableRing;
}

void Emitter::readPoint(CheckedRecords &block, const std::string &unit) {
    block.read("точка источника X0, Y0, Z0" + unit, X0, Y0, Z0);
}

void Emitter::readWeight(CheckedRecords &block, const std::string &mark) {
    Q0 = block.value("начальный вес частиц Q0" + mark);
    block.mustWeigh(Q0, mark);
}

void Emitter::readAxis(CheckedRecords &block, bool weightFollows) {
    block.read("углы teta и fi оси источника", teta, fi);
    readPoint(block);
    if (weightFollows)
        Q0 = block.value("начальный вес частиц Q0");
    else
        readWeight(block);
    RIS = block.value("радиус источника RIS");
    axis = directionOf(teta, fi);
}

void Emitter::readPlace(CheckedRecords &block, const EmitterKind &kind, const Reach &reach) {
    Log &log = block.log;
    const PlaceWords &words = kind.words;
    inside = reach;
    switch (place) {
    case Place::point:
        log.line("---ист-к точечный NGIST=", NGIST);
        log.line("X0,Y0,Z0 - точка, из которой испускаются частицы");
        break;
    case Place::disc:
    case Place::gaussianDisc: readDisc(block, kind); break;
    case Place::circle:
        log.line("---ист-к окружность NGIST=", NGIST);
        log.line("- R" + words.in() + " = ", RIS);
        break;
    case Place::rings:
        log.line("---ист-к многокольцевой NGIST=", NGIST);
        readRings(block);
        break;
    case Place::innerCylinder:
        log.line(words.innerCylinder, NGIST);
        block.check(RIS * words.cm <= reach.radius * rounding, "Источник стоит вне внешнего радиуса");
        readLength(block, kind, reach);
        break;
    case Place::volumeRing:
    case Place::tableRing:
        log.line("-ист-к объемный кольцевой ZN-ZK, R1-R2 NGIST=", NGIST);
        if (kind.decays) readRadii(block, kind, reach);
        readLength(block, kind, reach);
        block.must(ZN >= 0, "ZN < 0.", "начало источника ZN не может быть меньше 0", ZN);
        if (!kind.decays) readRadii(block, kind, reach);
        if (place == Place::tableRing) readDensityAlongZ(block);
        break;
    case Place::rectangle:
        log.line("-ист-к плоский прямоугольный NGIST=", NGIST);
        readRectangle(block, words, reach);
        break;
    case Place::none: break;
    }
    if (aboutAxis(place) && (X0 != 0 || Y0 != 0))
        log.line("ВНИМАНИЕ! Источник лежит вокруг оси Z: X0 и Y0 не учитываются");
    for (double *length : {&X0, &Y0, &Z0, &RIS, &SIGR, &ZN, &ZK, &R1, &R2, &DX_6, &DY_6, &SIGX, &SIGY})
        *length *= words.cm;
    aslant = axis.WZ > 0 && axis.WZ < 1 && Z0 < 0;
}

void Emitter::readDisc(CheckedRecords &block, const EmitterKind &kind) {
    Log &log = block.log;
    const PlaceWords &words = kind.words;
    log.line(place == Place::disc ? "---ист-к дисковый равномерный NGIST=" : "---ист-к дисковый нормальный NGIST=",
             NGIST);
    log.line(kind.radius, RIS);
    if (place == Place::gaussianDisc) {
        SIGR = block.value("среднее квадратичное отклонение SIGR");
        log.line("--- средне-квадр. откл-е" + words.in() + " =", SIGR);
        block.must(SIGR >= 0, "SIGR < 0", "среднее квадратичное отклонение SIGR не может быть меньше 0", SIGR);
        block.check(RIS > 0, "Нет места для нормального диска: RIS = 0");
    }
    log.line("ВНИМАНИЕ! координаты частиц разыгрываются в пл. перпендикулярной");
    log.line("вектору, направление которого определяется углами teta,fi");
    log.line(place == Place::disc ? words.disc : "X0,Y0,Z0 - точка, из которой выходит этот вектор");
}

void Emitter::readRectangle(CheckedRecords &block, const PlaceWords &words, const Reach &reach) {
    Log &log = block.log;
    log.line("ВНИМАНИЕ! координаты частиц разыгрываются в пл. перпендикулярной");
    log.line("вектору, направление которого определяется углами teta,fi");
    log.line("вращение против час. стр.: fi вокруг оси Z, teta вокруг оси Y");
    log.line("X0,Y0,Z0- точка, из которой выходит этот вектор (центр прям-ка)");
    block.read("размеры источника DX_6, DY_6", DX_6, DY_6);
    log.line("Размер источника по X DX_6" + words.in() + "=", DX_6);
    log.line("Размер источника по Y DY_6" + words.in() + "=", DY_6);
    block.must(DX_6 >= 0 && DY_6 >= 0, "DX_6 < 0 или DY_6 < 0", "размеры источника не могут быть меньше 0", DX_6, DY_6);
    const std::string edge = words.edge;
    for (auto [size, name] : {std::pair(DX_6, "DX_6"), std::pair(DY_6, "DY_6")})
        block.must(size / 2 * words.cm <= reach.radius, name + ("/2 > " + edge),
                   "половина размера " + std::string(name) + " не может быть больше " + edge + " (" +
                       shortNumber(reach.radius / words.cm) + " " + words.unit + ")",
                   size / 2);
    block.read("средние квадратичные отклонения SIGX, SIGY", SIGX, SIGY);
    log.line("- средне-квадр. откл-я" + words.in() + ":", SIGX, SIGY);
}

void Emitter::readRings(CheckedRecords &block) {
    int NKOL = block.value<int>("число колец NKOL");
    block.log.line("-Число колец NKOL=", NKOL);
    block.must(NKOL > 0 && NKOL <= ringRoom, NKOL > 0 ? "NKOL > 9" : "NKOL < 1",
               "число колец NKOL должно быть от 1 до 9", NKOL);
    std::vector<double> RKOL = block.ascending("радиусы колец RKOL", NKOL + 1), squares, taken, SKOL;
    std::vector<int> KKOL = block.values<int>("признаки колец KKOL", NKOL);
    for (double R : RKOL) squares.push_back(R * R);
    for (int mark : KKOL) taken.push_back(mark > 0);
    rings = Distribution(squares, taken);
    block.check(RKOL[0] >= 0 && rings.drawable(), "Нет колец, испускающих частицы");
    for (std::size_t i = 1; i < rings.F.size(); ++i) SKOL.push_back(rings.F[i] - rings.F[i - 1]);
    block.log.line("-Радиусы колец RKOL:", RKOL);
    block.log.line("-Признаки колец KKOL:", KKOL);
    block.log.line("-Вероятности колец SKOL:", SKOL);
}

void Emitter::readLength(CheckedRecords &block, const EmitterKind &kind, const Reach &reach) {
    const std::string in = kind.words.in() + "=";
    block.read("начало и конец источника по Z (ZN, ZK)", ZN, ZK);
    block.log.line("ZN" + in, ZN, "ZK" + in, ZK);
    if (kind.decays)
        block.must(ZK > ZN, "ZK <= ZN. Должно быть ZK>ZN", "конец источника ZK должен быть больше начала ZN", ZN, ZK);
    else
        block.must(ZK >= ZN, "ZK < ZN. Должно быть ZK>=ZN", "конец источника ZK не может быть меньше начала ZN", ZN,
                   ZK);
    block.must(ZK * kind.words.cm <= reach.length * rounding, "ZK > Zmax поглотителя",
               "конец источника ZK не может лежать за задней поверхностью (" +
                   shortNumber(reach.length / kind.words.cm) + " " + kind.words.unit + ")",
               ZK);
}

void Emitter::readRadii(CheckedRecords &block, const EmitterKind &kind, const Reach &reach) {
    block.read("радиусы кольца R1, R2", R1, R2);
    block.log.line("R1, R2" + kind.words.in() + "=", R1, R2);
    block.must(R1 < R2, "R1 >= R2", "внутренний радиус R1 должен быть меньше внешнего R2", R1, R2);
    block.must(R2 * kind.words.cm <= reach.radius * rounding, "R2 > " + std::string(kind.words.edge),
               "внешний радиус R2 не может быть больше " + std::string(kind.words.edge) + " (" +
                   shortNumber(reach.radius / kind.words.cm) + " " + kind.words.unit + ")",
               R2);
    block.must(R1 >= 0, "R1 < 0", "внутренний радиус R1 не может быть меньше 0", R1);
}

void Emitter::readDensityAlongZ(CheckedRecords &block) {
    block.log.line("===== РАСПРЕДЕЛЕНИЕ ПО Z ЗАДАНО ФУНКЦИЕЙ");
    int MZ = block.value<int>("число точек MZ");
    block.must(MZ > 1 && MZ <= alongRoom, MZ > 1 ? "MZ > 50" : "MZ < 2", "число точек MZ должно быть от 2 до 50", MZ);
    std::vector<double> ZIST = block.ascending("точки ZIST", MZ);
    block.must(std::fabs(ZIST.front() - ZN) <= 0.01, "ZIST(1) НЕ РАВНО ZN",
               "первая точка ZIST должна быть равна ZN (" + shortNumber(ZN) + ")", ZIST.front());
    block.must(std::fabs(ZIST.back() - ZK) <= 0.01, "ZIST(MZ) НЕ РАВНО ZK",
               "последняя точка ZIST должна быть равна ZK (" + shortNumber(ZK) + ")", ZIST.back());
    alongZ = Distribution(ZIST, block.values("плотность источника по Z", MZ));
    block.check(alongZ.drawable(), "плотность источника по Z не может быть меньше 0 или везде равна 0");
    block.log.line("-Интеграл от f(z)dz =", alongZ.area);
    block.log.line("   z[см]     w(z)[1/см]      F(z)");
    for (std::size_t i = 0; i < ZIST.size(); ++i)
        block.log.write("(1P,3(E12.5,1X))", ZIST[i], alongZ.density[i], alongZ.F[i]);
}

void Emitter::readLaw(CheckedRecords &block, const EmitterKind &kind) {
    Log &log = block.log;
    switch (law) {
    case Law::along:
        log.line(kind.along);
        log.line("Направление определяется углами teta,fi");
        break;
    case Law::cone: readCone(block, kind); break;
    case Law::cosine:
        log.line(kind.cosine);
        log.line("Направление разыгрывается относительно оси Z");
        break;
    case Law::table:
    case Law::histogram:
        log.line("- угловое распред-е ист-ка NUIST=", NUIST);
        readAngles(block, kind.words, law == Law::table);
    }
}

void Emitter::readCone(CheckedRecords &block, const EmitterKind &kind) {
    Log &log = block.log;
    double UGR = 0;
    int NPR_UG = 0;
    const bool apart = kind.words.aboutZ; // the mark has a record of its own
    if (kind.decays && !apart)
        block.read("угол конуса UGR и признак NPR_UG", UGR, NPR_UG);
    else
        UGR = block.value("угол конуса UGR");
    if (kind.decays && apart) NPR_UG = block.value<int>("признак NPR_UG");
    if (kind.halfAngle) log.line(kind.halfAngle, UGR);
    log.line(kind.cone, UGR);
    log.line("Направление оси конуса определяется углами teta и fi,");
    log.line("а начало оси координатами X0,Y0,Z0");
    openCone(block, UGR);
    log.line(" cos(UGR)=", cosine);
    if (!kind.decays || UGR < 45) return;
    bias = NPR_UG >= 1;
    log.line(bias ? "НЕАНАЛОГОВОЕ мод-е угл-го распр-я NPR_UG=" : "АНАЛОГОВОЕ мод-е угл-го распр-я NPR_UG=", NPR_UG);
    if (!bias) return;
    double C = std::numbers::e - std::exp(cosine);
    log.line("p(x)=(1/C)*EXP(x)");
    log.line(" C=", C);
    log.line("CW_UG=C/(1-a) =", C / (1 - cosine));
    log.line("EXP(1-a)-1=", std::exp(1 - cosine) - 1);
}

void Emitter::readAngles(CheckedRecords &block, const PlaceWords &words, bool function) {
    Log &log = block.log;
    aboutZ = words.aboutZ;
    log.line(function ? "- разыгрывается из заданной функции f(u)" : "- разыгрывается из заданной гистограммы f(u)");
    if (!aboutZ) log.line("относительно оси симметрии. Определяется углами teta и fi");
    int NFFT = block.value<int>("число углов NFFT");
    log.line(function ? "-----NFFT=" : "-Число интервалов NFFT =", NFFT);
    const int least = function ? 2 : 1;
    const std::string most = std::to_string(words.angleRoom);
    block.must(NFFT >= least && NFFT <= words.angleRoom,
               NFFT < least ? "NFFT МАЛО!" : (function ? "NFFT > " : "NFFT > N_MAX= ") + most,
               "число углов NFFT должно быть от " + std::to_string(least) + " до " + most, NFFT);
    std::vector<double> u = block.ascending("углы u (град.)", function ? NFFT : NFFT + 1), cosines;
    block.must(u.front() >= 0 && u.back() <= 180, "Углы u вне 0 - 180", "углы u должны быть от 0 до 180", u.front(),
               u.back());
    std::vector<double> f = block.values("угловое распределение f(u)", NFFT);
    log.line("-----Углы u (град.):", u);
    log.line("-----Входные данные f(u):", f);
    for (double angle : u) cosines.push_back(std::cos(angle * degree));
    angles = Distribution(cosines, f);
    block.check(angles.drawable(), "f(u) не может быть меньше 0 или везде равно 0");
    constexpr double round = 2 * std::numbers::pi;
    log.line(function ? "  u  [deg]    COS( u )     F( u )" : "  u [deg]     COS( u )   W( u )[1/str]   F( u )");
    for (std::size_t i = 0; i < u.size(); ++i)
        if (function)
            log.write("(1P,3(E11.4,1X))", u[i], cosines[i], angles.F[i]);
        else
            log.write(words.angles, u[i], cosines[i], i < f.size() ? angles.density[i] / round : 0, angles.F[i]);
    if (!function) log.line("Площадь под гистограммой (число частиц) =", round * angles.area);
}
