#include "sources/emitter.h"
#include "sources/beam.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double degree = std::numbers::pi / 180;
constexpr int ringRoom = 9, alongRoom = 50, angleRoom = 100;

std::vector<double> cosines(const std::vector<double> &angles) {
    std::vector<double> out;
    for (double u : angles) out.push_back(std::cos(u * degree));
    return out;
}
} // namespace

void Emitter::readAxis(SourceBlock &block) {
    block.in.read("углы teta и fi оси источника", teta, fi);
    block.in.read("точка источника X0, Y0, Z0", X0, Y0, Z0);
    Q0 = block.value("начальный вес частиц Q0");
    RIS = block.value("радиус источника RIS");
    axis = directionOf(teta, fi);
}

void Emitter::readPlace(SourceBlock &block, const EmitterKind &kind, int NGIST, const SourceSite &site) {
    Log &log = block.log;
    const std::string error = "*" + kind.prefix + ") ОШИБКА! ";
    block.require(NGIST >= 0 && NGIST < int(kind.places.size()), error + "Неверно NGIST");
    place = kind.places[std::size_t(NGIST)];
    insideR = kind.keepInside ? site.grid.radius() : 1e30;

    auto readAlong = [&] {
        block.in.read("начало и конец источника по Z (ZN, ZK)", ZN, ZK);
        log.line("ZN(см)=", ZN, "ZK(см)=", ZK);
    };
    auto readRadii = [&] {
        block.in.read("радиусы кольца R1, R2", R1, R2);
        log.line("R1, R2(см)=", R1, R2);
        block.require(R1 < R2, error + "R1 >= R2");
        block.require(R2 <= site.grid.radius(), error + "R2 > Rmax");
        block.require(R1 >= 0, error + "R1 < 0");
    };
    auto notes = [&] {
        log.line("ВНИМАНИЕ! координаты частиц разыгрываются в пл. перпендикулярной");
        log.line("вектору, направление которого определяется углами teta,fi");
        log.line("X0,Y0,Z0 - точка, из которой выходит этот вектор");
    };
    switch (place) {
    case Place::none: break;
    case Place::point:
        log.line("---ист-к точечный NGIST=", NGIST);
        log.line("X0,Y0,Z0 - точка, из которой испускаются частицы");
        break;
    case Place::disc:
        log.line("---ист-к дисковый равномерный NGIST=", NGIST);
        log.line(kind.radius, RIS);
        notes();
        break;
    case Place::gaussianDisc:
        log.line("---ист-к дисковый нормальный NGIST=", NGIST);
        log.line(kind.radius, RIS);
        SIGR = block.value("среднее квадратичное отклонение SIGR");
        log.line("--- средне-квадр. откл-е(см) =", SIGR);
        notes();
        break;
    case Place::circle:
        log.line("---ист-к окружность NGIST=", NGIST);
        log.line("- R(см) = ", RIS);
        break;
    case Place::rings: {
        log.line("---ист-к многокольцевой NGIST=", NGIST);
        int NKOL = block.value<int>("число колец NKOL");
        log.line("-Число колец NKOL=", NKOL);
        block.require(NKOL <= ringRoom, error + "NKOL > 9");
        block.require(NKOL > 0, error + "NKOL < 1");
        std::vector<double> RKOL = block.ascending("радиусы колец RKOL", NKOL + 1), square, taken, SKOL;
        std::vector<int> KKOL = block.values<int>("признаки колец KKOL", NKOL);
        for (double R : RKOL) square.push_back(R * R);
        for (int mark : KKOL) taken.push_back(mark > 0);
        rings = Distribution(square, taken);
        block.require(RKOL[0] >= 0 && rings.drawable(), error + "Нет колец, испускающих частицы");
        for (std::size_t i = 1; i < rings.F.size(); ++i) SKOL.push_back(rings.F[i] - rings.F[i - 1]);
        log.line("-Радиусы колец RKOL:", RKOL);
        log.line("-Признаки колец KKOL:", KKOL);
        log.line("-Вероятности колец SKOL:", SKOL);
        break;
    }
    case Place::innerCylinder:
        log.line("---ист-к цилиндрич-й внутренний NGIST=", NGIST);
        readAlong();
        block.require(ZK >= ZN, error + "ZK < ZN. Должно быть ZK>=ZN");
        block.require(ZK <= site.grid.length(), error + "ZK > Zmax поглотителя");
        break;
    case Place::volumeRing:
    case Place::tableRing:
        log.line("-ист-к объемный кольцевой ZN-ZK, R1-R2 NGIST=", NGIST);
        if (kind.biased) readRadii();
        readAlong();
        block.require(kind.biased ? ZK > ZN : ZK >= ZN,
                      error + (kind.biased ? "ZK <= ZN. Должно быть ZK>ZN" : "ZK < ZN. Должно быть ZK>=ZN"));
        block.require(ZN >= 0, error + "ZN < 0.");
        block.require(ZK <= site.grid.length(), error + "ZK > Zmax поглотителя");
        if (!kind.biased) readRadii();
        break;
    }
    if (place == Place::tableRing) {
        log.line("===== РАСПРЕДЕЛЕНИЕ ПО Z ЗАДАНО ФУНКЦИЕЙ");
        int MZ = block.value<int>("число точек MZ");
        block.require(MZ <= alongRoom, error + "MZ > 50");
        block.require(MZ > 1, error + "MZ < 2");
        std::vector<double> ZIST = block.ascending("точки ZIST", MZ), f = block.values("плотность источника по Z", MZ);
        block.require(std::fabs(ZIST.front() - ZN) <= 0.01, error + "ZIST(1) НЕ РАВНО ZN");
        block.require(std::fabs(ZIST.back() - ZK) <= 0.01, error + "ZIST(MZ) НЕ РАВНО ZK");
        alongZ = Distribution(ZIST, f);
        block.require(alongZ.drawable(), error + "Плотность источника по Z отрицательна или равна 0");
        log.line("-Интеграл от f(z)dz =", alongZ.area);
        log.line("   z[см]     w(z)[1/см]      F(z)");
        for (std::size_t i = 0; i < ZIST.size(); ++i)
            log.write("(1P,3(E12.5,1X))", ZIST[i], alongZ.density[i], alongZ.F[i]);
    }
}

void Emitter::readLaw(SourceBlock &block, const EmitterKind &kind, int NUIST) {
    Log &log = block.log;
    const std::string error = "*" + kind.prefix + ") ОШИБКА! ";
    block.require(NUIST >= 0 && NUIST < int(kind.laws.size()), error + "Неверно NUIST");
    law = kind.laws[std::size_t(NUIST)];
    switch (law) {
    case Law::none: break;
    case Law::along:
        log.line(kind.along);
        log.line("Направление определяется углами teta,fi");
        break;
    case Law::cone: {
        double UGR = 0;
        int NPR_UG = 0;
        if (kind.biased)
            block.in.read("угол конуса UGR и признак NPR_UG", UGR, NPR_UG);
        else
            UGR = block.value("угол конуса UGR");
        log.line(kind.cone, UGR);
        log.line("Направление оси конуса определяется углами teta и fi,");
        log.line("а начало оси координатами X0,Y0,Z0");
        block.require(UGR >= 0 && UGR <= 180, error + "Неверно UGR");
        cosine = std::cos(UGR * degree);
        log.line(" cos(UGR)=", cosine);
        bias = UGR >= 45 && NPR_UG >= 1;
        if (kind.biased && UGR >= 45)
            log.line(bias ? "НЕАНАЛОГОВОЕ мод-е угл-го распр-я NPR_UG=" : "АНАЛОГОВОЕ мод-е угл-го распр-я NPR_UG=",
                     NPR_UG);
        if (bias) {
            double C = std::numbers::e - std::exp(cosine);
            log.line("p(x)=(1/C)*EXP(x)");
            log.line(" C=", C);
            log.line("CW_UG=C/(1-a) =", C / (1 - cosine));
            log.line("EXP(1-a)-1=", std::exp(1 - cosine) - 1);
        }
        break;
    }
    case Law::cosine:
        log.line(kind.cosine);
        log.line("Направление разыгрывается относительно оси Z");
        break;
    case Law::table:
    case Law::histogram: {
        bool function = law == Law::table;
        log.line("- угловое распред-е ист-ка NUIST=", NUIST);
        log.line(function ? "- разыгрывается из заданной функции f(u)"
                          : "- разыгрывается из заданной гистограммы f(u)");
        log.line("относительно оси симметрии. Определяется углами teta и fi");
        int NFFT = block.value<int>("число углов NFFT");
        log.line(function ? "-----NFFT=" : "-Число интервалов NFFT =", NFFT);
        if (function)
            block.require(NFFT <= angleRoom, error + "NFFT > 100");
        else
            block.require(NFFT <= angleRoom, error + "NFFT > N_MAX= 100");
        block.require(NFFT > (function ? 1 : 0), error + "NFFT МАЛО!");
        std::vector<double> u = block.ascending("углы u (град.)", function ? NFFT : NFFT + 1);
        block.require(u.front() >= 0 && u.back() <= 180, error + "Углы u вне 0 - 180");
        std::vector<double> f = block.values("угловое распределение f(u)", NFFT);
        log.line("-----Углы u (град.):", u);
        log.line("-----Входные данные f(u):", f);
        angles = Distribution(cosines(u), f);
        block.require(angles.drawable(), error + "f(u) отрицательно или равно 0");
        if (function) {
            log.line("  u  [deg]    COS( u )     F( u )");
            for (std::size_t i = 0; i < u.size(); ++i) log.write("(1P,3(E11.4,1X))", u[i], angles.x[i], angles.F[i]);
        } else {
            log.line("  u [deg]     COS( u )   W( u )[1/str]   F( u )");
            for (std::size_t i = 0; i < u.size(); ++i)
                log.write("(1P,4(E11.4,1X))", u[i], angles.x[i],
                          angles.density[std::min(i, f.size() - 1)] / (2 * std::numbers::pi), angles.F[i]);
            log.line("Площадь под гистограммой (число частиц) =", 2 * std::numbers::pi * angles.area);
        }
        break;
    }
    }
}

double Emitter::drawDirection(Direction &d, Random &random) const {
    switch (law) {
    case Law::none:
    case Law::along: d = axis; break;
    case Law::cone: {
        if (!bias) {
            d = drawInCone(axis, cosine, random);
            break;
        }
        // The cosine x to the axis has the density exp(x) / C between that of the cone and 1.
        double x = std::min(1., cosine + std::log1p(random.RANDD() * std::expm1(1 - cosine)));
        d = SDA(axis, x, drawAzimuth(random));
        return (std::numbers::e - std::exp(cosine)) / (1 - cosine) * std::exp(-x);
    }
    case Law::cosine: d = SDA({}, std::sqrt(random.RANDD()), drawAzimuth(random)); break;
    case Law::table:
    case Law::histogram: d = SDA(axis, angles.draw(random), drawAzimuth(random)); break;
    }
    return 1;
}

void Emitter::drawPoint(Particle &p, Random &random) const {
    auto round = [&](double R) { // about the Z axis
        Azimuth a = drawAzimuth(random);
        p.X = R * a.CF, p.Y = R * a.SF;
        return a;
    };
    auto between = [&](double low, double high) { return low + (high - low) * random.RANDD(); };
    switch (place) {
    case Place::none:
    case Place::point: p.X = X0, p.Y = Y0, p.Z = Z0; break;
    case Place::disc:
    case Place::gaussianDisc:
        for (int i = 0; i < 10000; ++i) { // a disc beyond the outer radius ends as a point that lies in no zone
            double share = random.RANDD(), R = RIS * std::sqrt(share);
            if (place == Place::gaussianDisc && RIS > 0) // normal in both directions, cut at RIS
                R = SIGR * std::sqrt(-2 * std::log1p(share * std::expm1(-RIS * RIS / (2 * SIGR * SIGR))));
            Direction across = SDA(axis, 0, drawAzimuth(random));
            p.X = X0 + R * across.WX, p.Y = Y0 + R * across.WY, p.Z = Z0 + R * across.WZ;
            if (std::hypot(p.X, p.Y) <= insideR) return;
        }
        break;
    case Place::circle:
        round(RIS);
        p.Z = Z0;
        break;
    case Place::rings:
        round(std::sqrt(rings.draw(random)));
        p.Z = Z0;
        break;
    case Place::innerCylinder: {
        Azimuth a = round(RIS);
        p.Z = between(ZN, ZK);
        p.direction() = {a.CF, a.SF, 0};
        break;
    }
    case Place::volumeRing:
    case Place::tableRing:
        round(std::sqrt(between(R1 * R1, R2 * R2)));
        p.Z = place == Place::tableRing ? alongZ.draw(random) : between(ZN, ZK);
        break;
    }
}
