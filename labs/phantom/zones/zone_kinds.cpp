// The kinds of zones: what their records hold, and what the log tells of them. Lengths are still in mm.
#include "labs/phantom/zones/zone_reader.h"
#include "constants/units.h"

using Z = PhantomZone;
// The names stand in the help page on task files, too.
static constexpr ZoneWord HOMEP{"вещество", &Z::HOMEP}, TZON{"толщина", &Z::TZON}, OXO{"центр X", &Z::OXO},
    OYO{"центр Y", &Z::OYO}, DXP{"полуразмер X", &Z::DXP}, DYP{"полуразмер Y", &Z::DYP},
    DWFRAME{"толщина стенки", &Z::DWFRAME}, NB_WALL_BD{"вещество стенки", &Z::NB_WALL_BD},
    NB_INNER{"вещество внутри", &Z::NB_INNER}, NZS_BD{"первая зона за источником", &Z::NZS_BD},
    PSI{"угол к оси Z", &Z::PSI};
static constexpr ZoneWord body(const char *name) { return {name, &Z::NB_INS}; }
static constexpr ZoneWord R1(const char *name) { return {name, &Z::R1}; }
static constexpr ZoneWord R2(const char *name) { return {name, &Z::R2}; }

const std::vector<ZoneKind> ZoneReader::kinds{
    {Z::plain, "*** Simple zone.  Простая зона.", {HOMEP, TZON}, &ZoneReader::plain},
    {Z::rectangle,
     "*** Z+rectangle. В зоне прямоугольник.",
     {HOMEP, TZON, OXO, OYO, DXP, DYP, body("вещество прямоугольника")},
     &ZoneReader::rectangle},
    {Z::circle,
     "*** Z+circle. В зоне круг.",
     {HOMEP, TZON, OXO, OYO, R2("радиус"), body("вещество круга")},
     &ZoneReader::circle},
    {Z::wholeDetector, "*** Chief detector. Весь слой основной детектор.", {HOMEP, TZON}, &ZoneReader::wholeDetector},
    {Z::partDetector,
     "*** Z+chief detector. Зона с основным детектором.",
     {HOMEP, TZON, OXO, OYO, DXP, DYP, body("вещество детектора")},
     &ZoneReader::partDetector},
    {Z::squareBeamDetector,
     "*** Z+ beam detector. Зона с квадратным детектором пучка.",
     {HOMEP, TZON, OXO, OYO, {"полуразмер", &Z::DXP}, DWFRAME, body("рабочее вещество"), NB_WALL_BD, NZS_BD},
     &ZoneReader::squareBeamDetector},
    {Z::cone,
     "^^^ Z+cone. В зоне конус.",
     {HOMEP, TZON, OXO, OYO, R1("передний радиус"), R2("задний радиус"), body("вещество конуса")},
     &ZoneReader::cone},
    {Z::coneBackwards,
     "^^^ Z+cone. В зоне конус.",
     {HOMEP, TZON, OXO, OYO, R1("передний радиус"), R2("задний радиус"), body("вещество конуса")},
     &ZoneReader::cone},
    {Z::roundBeamDetector,
     "*** Z+ beam detector. Зона с круглым детектором пучка.",
     {HOMEP, TZON, OXO, OYO, R1("внутренний радиус"), R2("внешний радиус"), body("рабочее вещество"), NB_WALL_BD,
      NZS_BD},
     &ZoneReader::roundBeamDetector},
    {Z::ring,
     "*** Z + loop. Зона с кольцом.",
     {HOMEP, TZON, OXO, OYO, R1("внутренний радиус"), R2("внешний радиус"), body("вещество кольца"), NB_INNER},
     &ZoneReader::ring},
    {Z::frame,
     "*** Z+ frame. Зона с прямоугольной рамкой.",
     {HOMEP, TZON, OXO, OYO, DXP, DYP, DWFRAME, body("вещество рамки"), NB_INNER},
     &ZoneReader::frame},
    {Z::lyingCylinder,
     "*** Z+cylinder. В зоне цилиндр.",
     {HOMEP, TZON, OXO, OYO, {"полудлина", &Z::HL_CYL}, {"угол к оси X", &Z::FI_CYL}, body("вещество цилиндра")},
     &ZoneReader::lyingCylinder},
    {Z::ball, "*** Z+ ball. В зоне шар(сфера).", {HOMEP, TZON, OXO, OYO, body("вещество шара")}, &ZoneReader::ball},
    {Z::slantedPrism,
     "*** Z+ parall. В зоне параллелепипед 1.",
     {HOMEP, TZON, OXO, OYO, DXP, DYP, PSI, body("вещество параллелепипеда")},
     &ZoneReader::slantedPrism},
    {Z::slab,
     "*** Z+ parall. В зоне параллелепипед 2.",
     {{"вещество перед пластиной", &Z::HOMEP},
      body("вещество пластины"),
      {"вещество за пластиной", &Z::NB_RIGHT},
      TZON,
      {"центр пластины по Z", &Z::ZC_PRL2},
      {"толщина пластины", &Z::T_PRL2},
      PSI},
     &ZoneReader::slab},
};

void ZoneReader::plain() {
    row("  № зоны  толщина(мм) № вещ-ва  плотн.(г/см^3)");
    checkSubstance(z->HOMEP, "вещ-ва");
}

void ZoneReader::wholeDetector() {
    row("  № зоны  толщина(мм) № вещ-ва  плотн.(г/см^3)");
    const double a = phantom.XY_MAX;
    log.line("Толщина зоны дет-ра по Z Z_DET(мм) =", z->TZON);
    log.line("Толщина слоя дет-ра по Z DZ_DET(мм) =", z->TZON / detector.NLAY_Z);
    log.line("Поперечный размер дет-ра по X(СКД от оси)мм =", a);
    log.line("Поперечный размер дет-ра по Y(СКД от оси)мм =", a);
    log.line("Ширина слоя детектора по X DX_DET(мм) =", 2 * a / detector.NX_DET);
    log.line("Ширина слоя детектора по Y DY_DET(мм) =", 2 * a / detector.NY_DET);
    log.line("Xmin,Xmax дет-ра в ОСК(мм):", -a, a);
    log.line("Ymin,Ymax дет-ра в ОСК(мм):", -a, a);
    checkSubstance(z->HOMEP, "вещ-ва");
    oneDetector();
}

void ZoneReader::partDetector() {
    row();
    substance("№ вещ-ва дет-ра и плотн.(г/см^3):", z->NB_INS);
    log.line("Толщина зоны дет-ра по Z(мм) =", z->TZON);
    log.line("Координаты центра детектора в ОСК X,Y(мм):", z->OXO, z->OYO);
    log.line("Размер детектора по X(СКД от оси)мм:", z->DXP);
    log.line("Размер детектора по Y(СКД от оси)мм:", z->DYP);
    log.line("Xmin,Xmax дет-ра в ОСК(мм):", z->OXO - z->DXP, z->OXO + z->DXP);
    log.line("Ymin,Ymax дет-ра в ОСК(мм):", z->OYO - z->DYP, z->OYO + z->DYP);
    log.line("Толщина слоя детект0ра по Z DZ_DET(мм) =", z->TZON / detector.NLAY_Z);
    log.line(" Ширина слоя детектора по X DX_DET(мм) =", 2 * z->DXP / detector.NX_DET);
    log.line(" Ширина слоя детектора по Y DY_DET(мм) =", 2 * z->DYP / detector.NY_DET);
    oneDetector();
    checkSubstance(z->HOMEP, "основн. вещ-ва");
    checkSubstance(z->NB_INS, "вещ-ва детект.");
    if (!(z->DXP > 0 && z->DYP > 0)) refuse("PHANTOM_BDOBJ) ОШИБКА! Размеры детектора должны быть больше 0");
    checkEdges("Детектор вышел", z->DXP, z->DYP, "XMIN_DET,XMAX_DET,XY_MAX:", "YMIN_DET,YMAX_DET,XY_MAX:");
}

void ZoneReader::rectangle() {
    row();
    substance("№ вещ-ва прям. и плотн.(г/см^3):", z->NB_INS);
    log.line("Размеры прям-ка по X и Y(мм):", z->DXP, z->DYP);
    log.line("    ! Размеры от центра прямоугольника !");
    log.line("Координаты центра прямоугольника X,Y(мм):", z->OXO, z->OYO);
    log.line("Xmin,Xmax (мм):", z->OXO - z->DXP, z->OXO + z->DXP);
    log.line("Ymin,Ymax (мм):", z->OYO - z->DYP, z->OYO + z->DYP);
    checkSubstance(z->HOMEP, "основн. вещ-ва");
    checkSubstance(z->NB_INS, "вещ-ва прям-ка");
    checkSizes({z->DXP, z->DYP});
    checkEdges("Прямоугольник вышел", z->DXP, z->DYP, "(OXO+DXP);(OXO-DXP);XY_MAX:", "(OYO+DYP);(OYO-DYP);XY_MAX:");
}

void ZoneReader::circle() {
    row();
    substance("№ вещ-ва круга и плотн.(г/см^3):", z->NB_INS);
    log.line("Радиус круга(мм):", z->R2);
    log.line("Координаты центра круга X,Y(мм):", z->OXO, z->OYO);
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "вещ-ва круга");
    checkSizes({z->R2});
    checkEdges("Круг вышел", z->R2, z->R2, "(OXO+RKR);(OXO-RKR);XY_MAX:", "(OYO+RKR);(OYO-RKR);XY_MAX:");
}

void ZoneReader::squareBeamDetector() {
    z->DYP = z->DXP;
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "раб. вещ-ва ДП");
    checkSubstance(z->NB_WALL_BD, "вещ-ва стенки ДП");
    row();
    log.line("Толщина стенки ДП (мм):", z->DWFRAME);
    substance("№ вещ-ва стенки ДП и плотн.(г/см^3):", z->NB_WALL_BD);
    substance("№ раб. вещ-ва ДП и плотн.(г/см^3):", z->NB_INS);
    log.line("Размер оп. дет-ра по X/Y(мм):", z->DXP);
    log.line("Координаты центра детектора в ОСК X,Y(мм):", z->OXO, z->OYO);
    log.line("№ 1-й зоны после источника NZS_BD=", z->NZS_BD);
    checkSizes({z->DWFRAME});
    if (!(z->DXP > 0)) refuse("PHANTOM_BDOBJ) ОШИБКА! Размеры детектора должны быть больше 0");
    double half = z->DXP + z->DWFRAME;
    checkEdges("Детектор пучка вышел", half, half,
               "(OXO+DXP+DW_ODET);(OXO-DXP-DW_ODET);XY_MAX:", "(OYO+DYP+DW_ODET);(OYO-DYP-DW_ODET);XY_MAX:");
}

void ZoneReader::roundBeamDetector() {
    row();
    substance("№ раб. вещ-ва ДП и плотн.(г/см^3):", z->NB_INS);
    substance("№ вещ-ва стенки ДП и плотн.(г/см^3):", z->NB_WALL_BD);
    log.line("Координаты центра детектора в ОСК X,Y(мм):", z->OXO, z->OYO);
    log.line("R1, R2 (мм):", z->R1, z->R2);
    log.line("№ 1-й зоны после источника NZS_BD=", z->NZS_BD);
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "раб. вещ-ва ДП");
    checkSubstance(z->NB_WALL_BD, "вещ-ва стенки ДП");
    if (!(z->R1 > 0)) refuse("PHANTOM_BDOBJ) ОШИБКА! Размеры детектора должны быть больше 0");
    if (z->R2 < z->R1) refuse("PHANTOM_BDOBJ) ОШИБКА! R1 > R2. Надо R1 < R2.");
    if (z->R2 > phantom.XY_MAX) refuse("PHANTOM_BDOBJ) ОШИБКА! R2 > XY_MAX!");
    checkEdges("ДП вышел", z->R2, z->R2, "(OXO+RKR);(OXO-RKR);XY_MAX:", "(OYO+RKR);(OYO-RKR);XY_MAX:");
}

void ZoneReader::cone() {
    row();
    substance("№ вещ-ва конуса и плотн.(г/см^3):", z->NB_INS);
    log.line("Радиусы конуса(мм) R1, R2:");
    log.line(z->R1, z->R2);
    const bool forward = z->R2 >= z->R1;
    log.line(forward ? "Конус расширяется вперед R1 <= R2." : "Конус расширяется назад R1 >= R2.");
    if (int right = forward ? Z::cone : Z::coneBackwards; z->NTYPE_Z != right)
        refuse("PHANTOM_BDOBJ) ОШИБКА! Правильный номер зоны =" + std::to_string(right) + ". Задан j=",
               int(z->NTYPE_Z));
    log.line("Координаты центра конуса X,Y(мм):", z->OXO, z->OYO);
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "вещ-ва конуса");
    checkSizes({z->R1, z->R2});
    double wide = std::max(z->R1, z->R2), narrow = std::min(z->R1, z->R2);
    if (wide > phantom.XY_MAX) refuse("PHANTOM_BDOBJ) ОШИБКА! R2 > XY_MAX!");
    checkEdges("ОШИБКА! Конус вышел", wide, wide, "(OXO+R2);(OXO-R2);XY_MAX:", "(OYO+R2);(OYO-R2);XY_MAX:");
    if (wide > narrow) log.line("Высота полного конуса h(мм)=", z->TZON * wide / (wide - narrow));
    log.line("ВНИМАНИЕ! Конус в геометриях 2 и 4 изображается рассеченным");
    log.line("          по центру, независимо от смещений по X,Y.");
}

void ZoneReader::ring() {
    row();
    substance("№ вещ-ва стенки кольца и плотн.(г/см^3):", z->NB_INS);
    substance("№ вещ-ва внутр-й обл. кольца и плотн.(г/см^3):", z->NB_INNER);
    log.line("Координаты центра кольца в ОСК X,Y(мм):", z->OXO, z->OYO);
    log.line("Радиусы кольца R1, R2 (мм):", z->R1, z->R2);
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "вещ-ва стенки кольца");
    checkSubstance(z->NB_INNER, "вещ-ва внутр-й обл. кольца");
    checkSizes({z->R1});
    if (z->R2 < z->R1) refuse("PHANTOM_BDOBJ) ОШИБКА! R1 > R2. Надо R1 < R2.");
    if (z->R2 > phantom.XY_MAX) refuse("PHANTOM_BDOBJ) ОШИБКА! R2 > XY_MAX!");
    checkEdges("Кольцо выходит", z->R2, z->R2,
               "(OXO(i)+RLOOP2(i));(OXO(i)-RLOOP2(i));XY_MAX:", "(OYO(i)+RLOOP2(i));(OYO(i)-RLOOP2(i));XY_MAX:");
}

void ZoneReader::frame() {
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "№ вещ-ва стенки рамки");
    checkSubstance(z->NB_INNER, "вещ-ва внутр. обл. рамки");
    row();
    log.line("Толщина стенки рамки (мм)=", z->DWFRAME);
    substance("№ вещ-ва стенки рамки и плотн.(г/см^3):", z->NB_INS);
    log.line("Внутренний размер рамки по X(мм):", z->DXP);
    log.line("Внутренний размер рамки по Y(мм):", z->DYP);
    substance("№ вещ-ва внутри рамки и плотн.(г/см^3):", z->NB_INNER);
    log.line("Координаты центра рамки в ОСК X,Y(мм):", z->OXO, z->OYO);
    checkSizes({z->DXP, z->DYP, z->DWFRAME});
    checkEdges("Рамка вышла", z->DXP + z->DWFRAME, z->DYP + z->DWFRAME,
               "(OXO+DXP+DWFRAME);(OXO-DXP-DWFRAME);XY_MAX:", "(OYO+DYP+DWFRAME);(OYO-DYP-DWFRAME);XY_MAX:");
}

void ZoneReader::lyingCylinder() {
    row();
    const double R = z->TZON / 2;
    log.line(" Диаметр цилиндра равен толщине зоны D(мм)=", z->TZON);
    log.line(" Радиус цилиндра R(мм)=", R);
    log.line(" Координаты центра цилиндра X,Y(мм):", z->OXO, z->OYO);
    log.line(" 1/2 длины цилиндра от его центра (мм) =", z->HL_CYL);
    log.line(" Угол поворота цилиндра относ. оси X (град)=", z->FI_CYL);
    if (!(z->FI_CYL >= 0 && z->FI_CYL <= 180))
        refuse("PHANTOM_BDOBJ) ОШИБКА! в угле поворота цилиндра fi.",
               "           0 <= fi <= 180 град.     ! поворот против часовой стрелки!");
    const double S = std::sin(z->FI_CYL * degree), C = std::cos(z->FI_CYL * degree);
    log.line(" SIN угла поворота цил-ра=", S);
    log.line(" COS угла поворота цил-ра=", std::abs(C) < 1e-12 ? 0 : C);
    substance("№ вещ-ва цилиндра и плотн.(г/см^3):", z->NB_INS);
    checkSubstance(z->HOMEP, "основн. вещ-ва");
    checkSubstance(z->NB_INS, "вещ-ва цилиндра");
    checkSizes({z->HL_CYL});

    std::array<double, 4> X, Y;
    for (std::size_t k = 0; k < 4; ++k) {
        double a = k < 2 ? z->HL_CYL : -z->HL_CYL, b = k == 0 || k == 3 ? R : -R;
        X[k] = z->OXO + a * C - b * S, Y[k] = z->OYO + a * S + b * C;
    }
    log.line("(X,Y) координаты вершин прямоугольника , в который вписан цилиндр");
    log.line("  №       X (мм)        Y (мм)");
    for (std::size_t k = 0; k < 4; ++k) log.write("(I4,2F14.4)", k + 1, X[k], Y[k]);
    log.line("MIN, MAX X,Y координат вершин прямоугольника , в который вписан цилиндр");
    log.line("   Xmin(мм)     Xmax(мм)     Ymin(мм)     Ymax(мм)");
    auto [X0, X1] = std::minmax_element(X.begin(), X.end());
    auto [Y0, Y1] = std::minmax_element(Y.begin(), Y.end());
    log.write("(4F13.4)", *X0, *X1, *Y0, *Y1);
    log.line("(X,Y) координаты центров правой(R) и левой(L) окружностей цилиндра");
    log.line("  R:    X(мм)        Y(мм)       L:    X(мм)        Y(мм)");
    double a = z->HL_CYL * C, b = z->HL_CYL * S;
    log.write("(2F13.4,5X,2F13.4)", z->OXO + a, z->OYO + b, z->OXO - a, z->OYO - b);
    for (std::size_t k = 0; k < 4; ++k)
        for (char axis : {'X', 'Y'})
            if (double at = axis == 'X' ? X[k] : Y[k]; std::abs(at) > phantom.XY_MAX * (1 + 1e-12))
                refuse(std::string("PHANTOM_BDOBJ) Прямоугольник цилиндра вышел за границу по ") + axis,
                       "Номер вершины =", k + 1, " ", std::string(1, axis) + "k(мм),XY_MAX(мм):", at, phantom.XY_MAX);
}

void ZoneReader::ball() {
    row();
    const double R = z->TZON / 2;
    substance("№ вещ-ва шара и плотн.(г/см^3):", z->NB_INS);
    log.line("Диаметр шара равен толщине зоны");
    log.line("Радиус шара(мм):", R);
    log.line("Координаты центра шара X,Y(мм):", z->OXO, z->OYO);
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "вещ-ва шара");
    checkEdges("Шар вышел", R, R, "(OXO+R_BALL);(OXO-R_BALL);XY_MAX:", "(OYO+R_BALL);(OYO-R_BALL);XY_MAX:");
}

void ZoneReader::slantedPrism() {
    log.line("Торцевые грани паралл. выходят из зоны по Z.");
    log.line("Может полностью находиться внутри зоны по X и Y.");
    row();
    substance("№ вещ-ва паралл. и плотн.(г/см^3):", z->NB_INS);
    log.line("Координаты центра левого прямоуг-ка параллепипеда X,Y(мм):", z->OXO, z->OYO);
    log.line("Размеры паралл. по X и Y(мм):", z->DXP, z->DYP);
    log.line("    ! Размеры от центра параллепипеда !");
    log.line("Угол повор. паралл. отн. Z (град)=", z->PSI);
    const std::string error = "PHANTOM_BDOBJ)----- О Ш И Б К А -----";
    if (!(std::abs(z->PSI) <= 89)) refuse(error, " Угол поворота паралл. отн. Z > +- 89 град");
    log.line(" SIN угла поворота паралл. отн. Z=", std::sin(z->PSI * degree));
    log.line(" COS угла поворота паралл. отн. Z=", std::cos(z->PSI * degree));
    log.line(" TG  угла поворота паралл. отн. Z=", std::tan(z->PSI * degree));
    checkSizes({z->DXP, z->DYP});
    auto [B, right, A, left] = phantom.corners(*z, 0); // of the front face A to B, of the back face left to right
    auto inside = [&](double a, double b) {
        return std::max(std::abs(a), std::abs(b)) <= phantom.XY_MAX * (1 + 1e-12);
    };
    if (!inside(A, B))
        refuse(error, " Левая грань параллепипеда вышла за границу по X", "(OXO-DXP);(OXO+DXP);XY_MAX:", A, B,
               phantom.XY_MAX);
    log.line("x1,x2 левой грани паралл.(мм):", A, B);
    double Y1 = z->OYO + z->DYP, Y2 = z->OYO - z->DYP;
    if (!inside(Y1, Y2))
        refuse(error, " Левая грань параллепипеда вышла за границу по Y", "(OYO+DYP);(OYO-DYP);XY_MAX:", Y1, Y2,
               phantom.XY_MAX);
    log.line("y1,y2 паралл.(мм):", Y1, Y2);
    if (!inside(left, right))
        refuse(error, " Правая грань параллепипеда вышла за границу по X", "x1,x2,XY_MAX:", left, right,
               phantom.XY_MAX);
    log.line("x1,x2 правой грани паралл.(мм):", left, right);
    log.line("Коорд. параллелограмма (мм) в пл. XZ (в сечении A,B,C,D):");
    log.line(phantom.corners(*z, 0));
    checkSubstance(z->HOMEP, "основн. вещ-ва", "PHANTOM");
    checkSubstance(z->NB_INS, "вещ-ва параллепипеда");
}

void ZoneReader::slab() {
    log.line("Рассекает всю зону по X и Y. Торцевые грани выходят из зоны по X и Y.");
    log.line("Повернут относительно оси Z на угол +-psi в пл. XZ.");
    log.line("Вещество ОЗ слева и справа паралл. может быть разным.");
    log.line("№ зоны  толщина(мм) № вещ.слева плотн.(г/см^3) № вещ.справа плотн.(г/см^3)");
    log.write("(I7,F13.4,2(I9,4X,1P,E12.4,0P))", number, z->TZON, z->HOMEP, RO(z->HOMEP), z->NB_RIGHT, RO(z->NB_RIGHT));
    substance("№ вещ-ва паралл. и плотн.(г/см^3):", z->NB_INS);
    log.line("Координата центра параллепипеда по Z (мм):", z->ZC_PRL2);
    log.line("Толщина паралл.(мм):", z->T_PRL2);
    log.line("Угол повор. паралл. отн. Z (град)=", z->PSI);
    const std::string error = "PHANTOM_BDOBJ)----- О Ш И Б К А -----";
    double steep = std::abs(z->PSI);
    if (!(steep >= 1 && steep <= 90)) refuse(error, " Угол поворота паралл.2 отн. Z < +-1гр. или > +- 90 гр.");
    const double S = std::sin(z->PSI * degree), C = std::cos(z->PSI * degree);
    log.line(" SIN угла поворота паралл. отн. Z=", S);
    log.line(" COS угла поворота паралл. отн. Z=", C);
    log.line(" CTG угла поворота паралл. отн. Z=", C / S);
    checkSizes({z->T_PRL2});

    auto corners = phantom.corners(*z, 0);
    auto [A, B, low, high] = corners;
    double first = std::min(A, B), last = std::max(low, high);
    if (first < -1e-9 * z->TZON)
        refuse(error, std::string("Вершина ") + (B < A ? "B" : "A") + " вышла за левую границу зоны по Z (<0)", first);
    if (last > z->TZON * (1 + 1e-9))
        refuse(error, std::string("Вершина ") + (B < A ? "C" : "D") + " вышла за правую границу зоны по Z", last);
    log.line("Коорд. параллелограмма по Z (мм) в пл. XZ (в сечении A,B,C,D):");
    log.line(corners);
    log.line("DZ_P2 = ZB-ZA (мм) =", B - A);
    log.line("Z(AB)-Z(CD) между гранями AB CD вдоль Z (мм):", low - A);
    checkSubstance(z->NB_INS, "вещ-ва параллепипеда");
    checkSubstance(z->HOMEP, "вещ-ва ОЗ слева", "PHANTOM");
    checkSubstance(z->NB_RIGHT, "вещ-ва ОЗ справа", "PHANTOM");
}
