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
    block.check(UGR >= 0 && UGR <= 180, "Неверно UGR" + mark);
    law = Law::cone;
    cosine = std::cos(UGR * degree);
}

void Emitter::readAxis(CheckedRecords &block) {
    block.read("углы teta и fi оси источника", teta, fi);
    block.read("точка источника X0, Y0, Z0", X0, Y0, Z0);
    Q0 = block.value("начальный вес частиц Q0");
    RIS = block.value("радиус источника RIS");
    axis = directionOf(teta, fi);
}

void Emitter::readPlace(CheckedRecords &block, const EmitterKind &kind, int NGIST, const Reach &reach) {
    Log &log = block.log;
    const PlaceWords &words = kind.words;
    block.check(Q0 > 0, "Начальный вес Q0 не больше 0");
    block.check(NGIST >= 0 && NGIST < int(kind.places.size()), "Неверно NGIST");
    place = kind.places[std::size_t(NGIST)];
    block.check(place != Place::none, "Неверно NGIST");
    inside = reach;
    switch (place) {
    case Place::point:
        log.line("---ист-к точечный NGIST=", NGIST);
        log.line("X0,Y0,Z0 - точка, из которой испускаются частицы");
        break;
    case Place::disc:
    case Place::gaussianDisc: readDisc(block, kind, NGIST, reach); break;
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
        readLength(block, kind, reach);
        break;
    case Place::volumeRing:
    case Place::tableRing:
        log.line("-ист-к объемный кольцевой ZN-ZK, R1-R2 NGIST=", NGIST);
        if (kind.decays) readRadii(block, kind, reach);
        readLength(block, kind, reach);
        block.check(ZN >= 0, "ZN < 0.");
        if (!kind.decays) readRadii(block, kind, reach);
        if (place == Place::tableRing) readDensityAlongZ(block);
        break;
    case Place::rectangle:
        log.line("-ист-к плоский прямоугольный NGIST=", NGIST);
        readRectangle(block, words, reach);
        break;
    case Place::none: break;
    }
    for (double *length : {&X0, &Y0, &Z0, &RIS, &SIGR, &ZN, &ZK, &R1, &R2, &DX_6, &DY_6, &SIGX, &SIGY})
        *length *= words.cm;
}

void Emitter::readDisc(CheckedRecords &block, const EmitterKind &kind, int NGIST, const Reach &reach) {
    Log &log = block.log;
    const PlaceWords &words = kind.words;
    log.line(place == Place::disc ? "---ист-к дисковый равномерный NGIST=" : "---ист-к дисковый нормальный NGIST=",
             NGIST);
    log.line(kind.radius, RIS);
    if (place == Place::gaussianDisc) {
        SIGR = block.value("среднее квадратичное отклонение SIGR");
        log.line("--- средне-квадр. откл-е" + words.in() + " =", SIGR);
        block.check(SIGR >= 0 && (RIS > 0 || !reach.square), "Нет места для нормального диска: RIS = 0");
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
    block.check(DX_6 >= 0 && DY_6 >= 0, "DX_6 < 0 или DY_6 < 0");
    block.check(DX_6 / 2 * words.cm <= reach.radius, "DX_6/2 > " + std::string(words.edge));
    block.check(DY_6 / 2 * words.cm <= reach.radius, "DY_6/2 > " + std::string(words.edge));
    block.read("средние квадратичные отклонения SIGX, SIGY", SIGX, SIGY);
    log.line("- средне-квадр. откл-я" + words.in() + ":", SIGX, SIGY);
}

void Emitter::readRings(CheckedRecords &block) {
    int NKOL = block.value<int>("число колец NKOL");
    block.log.line("-Число колец NKOL=", NKOL);
    block.check(NKOL <= ringRoom, "NKOL > 9");
    block.check(NKOL > 0, "NKOL < 1");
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
        block.check(ZK > ZN, "ZK <= ZN. Должно быть ZK>ZN");
    else
        block.check(ZK >= ZN, "ZK < ZN. Должно быть ZK>=ZN");
    block.check(ZK * kind.words.cm <= reach.length * rounding, "ZK > Zmax поглотителя");
}

void Emitter::readRadii(CheckedRecords &block, const EmitterKind &kind, const Reach &reach) {
    block.read("радиусы кольца R1, R2", R1, R2);
    block.log.line("R1, R2" + kind.words.in() + "=", R1, R2);
    block.check(R1 < R2, "R1 >= R2");
    block.check(R2 * kind.words.cm <= reach.radius * rounding, "R2 > " + std::string(kind.words.edge));
    block.check(R1 >= 0, "R1 < 0");
}

void Emitter::readDensityAlongZ(CheckedRecords &block) {
    block.log.line("===== РАСПРЕДЕЛЕНИЕ ПО Z ЗАДАНО ФУНКЦИЕЙ");
    int MZ = block.value<int>("число точек MZ");
    block.check(MZ <= alongRoom, "MZ > 50");
    block.check(MZ > 1, "MZ < 2");
    std::vector<double> ZIST = block.ascending("точки ZIST", MZ);
    block.check(std::fabs(ZIST.front() - ZN) <= 0.01, "ZIST(1) НЕ РАВНО ZN");
    block.check(std::fabs(ZIST.back() - ZK) <= 0.01, "ZIST(MZ) НЕ РАВНО ZK");
    alongZ = Distribution(ZIST, block.values("плотность источника по Z", MZ));
    block.check(alongZ.drawable(), "Плотность источника по Z отрицательна или равна 0");
    block.log.line("-Интеграл от f(z)dz =", alongZ.area);
    block.log.line("   z[см]     w(z)[1/см]      F(z)");
    for (std::size_t i = 0; i < ZIST.size(); ++i)
        block.log.write("(1P,3(E12.5,1X))", ZIST[i], alongZ.density[i], alongZ.F[i]);
}

void Emitter::readLaw(CheckedRecords &block, const EmitterKind &kind, int NUIST) {
    Log &log = block.log;
    block.check(NUIST >= 0 && NUIST < int(kind.laws.size()), "Неверно NUIST");
    law = kind.laws[std::size_t(NUIST)];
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
    block.check(NFFT <= words.angleRoom, (function ? "NFFT > " : "NFFT > N_MAX= ") + std::to_string(words.angleRoom));
    block.check(NFFT > (function ? 1 : 0), "NFFT МАЛО!");
    std::vector<double> u = block.ascending("углы u (град.)", function ? NFFT : NFFT + 1), cosines;
    block.check(u.front() >= 0 && u.back() <= 180, "Углы u вне 0 - 180");
    std::vector<double> f = block.values("угловое распределение f(u)", NFFT);
    log.line("-----Углы u (град.):", u);
    log.line("-----Входные данные f(u):", f);
    for (double angle : u) cosines.push_back(std::cos(angle * degree));
    angles = Distribution(cosines, f);
    block.check(angles.drawable(), "f(u) отрицательно или равно 0");
    constexpr double round = 2 * std::numbers::pi;
    log.line(function ? "  u  [deg]    COS( u )     F( u )" : "  u [deg]     COS( u )   W( u )[1/str]   F( u )");
    for (std::size_t i = 0; i < u.size(); ++i)
        if (function)
            log.write("(1P,3(E11.4,1X))", u[i], cosines[i], angles.F[i]);
        else
            log.write(words.angles, u[i], cosines[i], i < f.size() ? angles.density[i] / round : 0, angles.F[i]);
    if (!function) log.line("Площадь под гистограммой (число частиц) =", round * angles.area);
}
