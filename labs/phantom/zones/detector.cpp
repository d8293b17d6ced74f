#include "labs/phantom/zones/detector.h"
#include "constants/units.h"
#include "platform/files/log.h"

void MainDetector::divide(int NX, int NY, int NZ) {
    NX_DET = NX, NY_DET = NY, NLAY_Z = NZ;
    most = {NX, NY, NZ};
    low = {X0_DET, Y0_DET, ZDET1};
    narrowest = std::min({DX_DET(), DY_DET(), DZ_DET()});
    perCm = {1 / DX_DET(), 1 / DY_DET(), 1 / DZ_DET()};
}

void MainDetector::settle(const Phantom &phantom, const Matter &matter) {
    const PhantomZone &z = phantom.zone(NZ);
    const bool whole = z.NTYPE_Z == PhantomZone::wholeDetector;
    NZI = whole ? 0 : 1;
    NSB_DET = whole ? z.HOMEP : z.NB_INS, RO = matter[NSB_DET].RO;
    X_DET = whole ? phantom.XY_MAX : z.DXP, Y_DET = whole ? phantom.XY_MAX : z.DYP, Z_DET = z.TZON;
    X0_DET = z.OXO - X_DET, Y0_DET = z.OYO - Y_DET, ZDET1 = phantom.front(NZ);
    divide(NX_DET, NY_DET, NLAY_Z);
}

void MainDetector::write(Log &log) const {
    log.line(" Начало зоны дет-ра по Z [мм] =", ZDET1 * 10);
    log.line(" Конец  зоны дет-ра по Z [мм] =", (ZDET1 + Z_DET) * 10);
    log.line(" X,Y коорд. т.0 СКД в ОСК(мм):", X0_DET * 10, Y0_DET * 10);
    log.line("Толщина слоя детектора по Z DZ_DET [мм] =", DZ_DET() * 10);
    log.line(" Ширина слоя детектора по X DX_DET [мм] =", DX_DET() * 10);
    log.line(" Ширина слоя детектора по Y DY_DET [мм] =", DY_DET() * 10);
    auto pair = [&](const char *volume, const char *V, double cm3, const char *mass, const char *M) {
        log.line(volume), log.line(V, float(cm3)), log.line(mass), log.line(M, float(cm3 * RO));
    };
    const double all = 4 * X_DET * Y_DET * Z_DET;
    pair(" Объем всего детектора AVOL_DET=Z_DET*(2.*X_DET)*(2.*Y_DET):", "             AVOL_DET [см^3] =", all,
         " Масса всего детектора AM_DET=AVOL_DET*RO(NSB_DET):", "             AM_DET [г] =");
    log.line("------- объемы и массы слоев детектора");
    pair(" Объем слоя детектора по X VX_DET=DX_DET*Z_DET*(2.*Y_DET):", "             VX_DET [см^3] =", all / NX_DET,
         " Масса слоя детектора по X MX_DET=VX_DET*RO(NSB_DET):", "             MX_DET [г] =");
    pair(" Объем слоя детектора по Y VY_DET=DY_DET*Z_DET*(2.*X_DET):", "             VY_DET [см^3] =", all / NY_DET,
         " Масса слоя детектора по Y MY_DET=VY_DET*RO(NSB_DET):", "             MY_DET [г] =");
    pair(" Объем слоя детектора по Z VZ_DET=DZ_DET*(2.*X_DET)*(2.*Y_DET):", "             VZ_DET [см^3] =",
         all / NLAY_Z, " Масса слоя детектора по Z MZ_DET=VZ_DET*RO(NSB_DET):", "             MZ_DET [г] =");
    log.line("------- объем и масса воксела детектора");
    pair(" Объем воксела детектора VVOX_DET=DX_DET*DY_DET*DZ_DET:", "             VVOX_DET [см^3] =",
         all / double(cells()),
         " Масса воксела детектора MVOX_DET=VVOX_DET*RO(NSB_DET):", "             MVOX_DET [г] =");
    log.line(" Число вокселов детектора =", cells());
    log.line(" Число вокселов дет(через массу) =", std::llround(AM_DET() / MVOX_DET()));
    log.line(" Коэффициент пересчета МэВ->Гр для воксела =", float(grayPerMeV / MVOX_DET()));
    log.line("Коэфф. пересчета МэВ/(эл./прот.)->Гр/(c*мА) для воксела=", float(1e6 / MVOX_DET()));
}
