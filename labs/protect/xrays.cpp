// Shields for X-ray tubes.
#include "labs/protect/calculators.h"
#include "labs/protect/shield.h"
#include "tables/standard_tubes.h"
#include "tables/xray_thicknesses.h"
#include <algorithm>

namespace {

const PanelLabel limits[] = {{1, 40,
                              "Расчет  защиты  возможен  для  следующих  напряжений  Umax(кВ):  75;  100;  125;  150;  "
                              "175;  200;  250;  300;  350;  400;  450",
                              14}};
const PanelLabel panel[] = {{3, 100, "НАЧАЛЬНЫЕ  ДАННЫЕ:", 15, -5},
                            {4, 20, "Напряжение Umax (кВ) ="},
                            {5, 20, "Ток рентгеновской трубки (мА) ="},
                            {6, 20, "Радиационный выход трубки (Гр*м^2)/(ч*мА):"},
                            {7, 20, "  стандартная 1 P1тс ="},
                            {8, 20, "  стандартная 2 P2тс =", 11},
                            {9, 20, "Pт ="},
                            {11, 20, "Вещество защиты:          (Геометрия:   )"},
                            {15, 20, "ДМД (мкЗв/ч) ="},
                            {3, 590, "РЕЗУЛЬТАТЫ  РАСЧЕТА:", 15, -5},
                            {4, 480, "Находятся в файле:"},
                            {5, 480, "Kmin =            Kmax ="},
                            {6, 480, "MAX кратность ослабления ="},
                            {7, 480, "Коэффициен K ="},
                            {8, 480, "Для Kmax ^1/10 [мм] ="},
                            {9, 480, "Толщина слоя  ^1/10 [мм]:"},
                            {10, 480, " первый ="},
                            {11, 480, " асиптотич.(k=1000)=           (K=1000)="},
                            {12, 480, "Итерация:"},
                            {13, 480, "Расстояние до детектора [м] ="},
                            {14, 480, "Кратность ослабления k ="},
                            {15, 480, "Толщина защиты  d [мм] ="},
                            {16, 480, "Метод расчета:   номограммы"}};
const PanelField fields[] = {{PanelValue::beam, 4, 250, 290, 251, "(I3)"},
                             {PanelValue::Tp, 5, 340, 420, 341, "(1P,E8.2)"},
                             {PanelValue::standard1, 7, 250, 320, 251, "(F5.3)"},
                             {PanelValue::standard2, 8, 250, 300, 251, "(F5.3)"},
                             {PanelValue::output, 9, 20, 215, 140, "(F7.3)"},
                             {PanelValue::material, 11, 180, 280, 189, "(A)"},
                             {PanelValue::geometry, 11, 400, 418, 401, "(I1)"},
                             {PanelValue::distance, 12, 20, 370, 301, "(F5.2)"},
                             {PanelValue::angle, 13, 20, 390, 300, "(F5.2)"},
                             {PanelValue::DMD, 15, 180, 272, 181, "(1P,E9.3)"},
                             {PanelValue::file, 4, 660, 1000, 660, "(A)"},
                             {PanelValue::Kmin, 5, 549, 650, 550, "(1P,E8.2)"},
                             {PanelValue::Kmax, 5, 729, 830, 730, "(1P,E8.2)"},
                             {PanelValue::kmax, 6, 759, 860, 760, "(1P,E8.2)"},
                             {PanelValue::AK, 7, 630, 710, 631, "(1P,E8.2)"},
                             {PanelValue::layerAtKmax, 8, 699, 810, 700, "(1P,E9.3)"},
                             {PanelValue::firstLayer, 10, 589, 700, 590, "(1P,E9.3)"},
                             {PanelValue::asymptotic, 11, 689, 789, 690, "(1P,E9.3)"},
                             {PanelValue::asymptoticK, 11, 889, 1000, 890, "(1P,E9.3)"},
                             {PanelValue::ITER, 12, 580, 600, 581, "(I2)"},
                             {PanelValue::R, 13, 780, 870, 781, "(1P,E9.3)"},
                             {PanelValue::KRATN, 14, 730, 810, 731, "(1P,E8.2)"},
                             {PanelValue::d, 15, 730, 840, 731, "(1P,E9.3)"},
                             {PanelValue::notNeeded, 15, 730, 940, 731, "(A)"},
                             {PanelValue::extended, 16, 760, 1070, 761, "(A)"}};

const Hint outputHints[] = {
    {10, 400, 15, "ВНИМАТЕЛЬНО  ПРОЧТИ"},
    {9, 230, 15, "Введи мощность поглощенной дозы трубки в воздухе Pт (Гр/ч)"},
    {8, 150, 15, "для следующих условий: расстояние от анода- 1 м; ток электронного пучка- 1 мА."},
    {7, 180, 15, "Это есть РАДИАЦИОННЫЙ ВЫХОД (ЛУЧЕВАЯ ОТДАЧА) трубки (Гр*м^2)/(ч*мА)."},
    {6, 300, 15, "Если этого значения нет, то нажми \"Esc\""},
    {5, 120, 15, "В этом случае расчет защиты  будет  проводиться  для  \"стандартной\"  трубки  Pт = P1тс"}};
const Hint collimatorHints[] = {{7, 350, 15, "Если этого значения нет, то нажми \"Esc\""},
                                {6, 250, 15, "В этом случае расчет защиты будет проведен для U=32.77 град."},
                                {5, 300, 15, "Это соответствует коллиматору с телесным углом 1 ср."}};

int tubeNumber(double Umax) { // NSP
    auto tube = std::ranges::find(tables::standard_tubes, Umax, [](auto &row) { return row[0]; });
    return tube == std::end(tables::standard_tubes) ? 0 : int(tube - tables::standard_tubes) + 1;
}

std::string fileCode(double Umax) { return std::to_string(1000 + int(Umax)).substr(1); } // txt4

const Question voltage{
    250, "Введи Umax в кВ:", 420,
    3,   Answer::whole,      {{[](double U) { return tubeNumber(U) == 0; }, "ERROR! No this Umax. Repeat!", 500}},
    400};

const ShieldForm primary{
    .name = "X R A Y S",
    .title = "РАСЧЕТ  ЗАЩИТЫ  ОТ  РЕНТГЕНОВСКОГО  ИЗЛУЧЕНИЯ",
    .radiation = "П  е  р  в  и  ч  н  о  е   и з л у ч е н и е",
    .titleX = 150,
    .limits = limits,
    .beam = {},
    .panel = panel,
    .fields = fields,
    .current = {{200,
                 "Введи ток рентгеновской трубки i (мА):",
                 600,
                 10,
                 Answer::number,
                 {{notPositive, "ERROR! i <= 0 mA. Repeat!", 660}}},
                "* Ток трубки Tp(mA)= "},
    .output =
        {{300, "Введи Pт (Гр/ч):", 480, 10, Answer::numberOrEsc, {{notPositive, "ERROR! Pт <= 0  Repeat!", 600}}, 400},
         "*  Pт(мкГр*м^2)/(ч*мА)="},
    .collimator = {{150,
                    "Введи 1/2 угла коллиматора U(0-90)град:",
                    550,
                    6,
                    Answer::numberOrEsc,
                    {{notPositive}, {[](double U) { return U > 90; }, "ERROR! U > 90 Repeat!", 650}}},
                   "---  UGL(гр) ,W(ср): "},
    .material = {{150,
                  "Выбери вещество защиты ( 1- Свинец; 2- Железо; 3- Бетон ):",
                  750,
                  1,
                  Answer::whole,
                  {{notOneToThree, "ERROR! Only 1, 2 and 3  Repeat!"}},
                  400},
                 "* номер вещества защиты NB="},
    .DMD = {{250, "Введи ДМД (мкЗв/ч):", 450, 10, Answer::number, {{notPositive}}, 400}, "* ДМД (мкЗв/ч)="},
    .standardOutput = "Pт = P1тс =",
    .ownOutput = "Pт =",
    .standardX = 140,
    .ownX = 71,
    .outputUnit = 1e6,
    .standardLog = "*  Pт=Pтс(мкГр*м^2)/(ч*мА)=",
    .collimatorHints = collimatorHints,
    .confirmX = 300,
    .confirm = " All O\"key?     Y / N  ?",
    .repeat = "REPEAT ALL !",
    .folder = "...PROTECT\\XRAYS\\",
    .rules = {.C = 10, .leastKmax = 1000, .asymptotic = 1000}};

const ShieldForm scattered = [] {
    ShieldForm form = primary;
    form.radiation = "Р  а  с  с  е  я  н  н  о  е     и з л у ч е н и е";
    return form;
}();

void logSpectrum(Log &log, const PhotonSpectrum &spectrum, const char *energies, const char *number) {
    std::vector<float> bounds, values;
    for (std::size_t j = 0; j < spectrum.photons.size(); ++j)
        values.push_back(float(spectrum.photons[j] / (spectrum.bounds[j + 1] - spectrum.bounds[j])));
    for (double bound : spectrum.bounds) bounds.push_back(float(bound));
    log.line(energies, bounds);
    log.line("* Значения спектра(1/МэВ*ср*эл-н) SSP:", values);
    log.line(number, values.size());
}

void writeLayers(Log &file, const Nomogram &n) {
    writeLayer(file, "* ^1/10 первый (мм) =", n.first());
    writeLayer(file, "* ^1/10 асимптотический (мм) для k=1000 =", n.asymptotic());
    writeLayer(file, "* ^1/10 асимптотический (мм) для K=1000 =", n.tenthLayer(1000 / n.Kmin));
}

/// What the nomogram is made of, for those who want to check it.
void logNomogram(const Shielding &s, bool scatteredBeam, const BeamNomogram &beam) {
    Log &log = s.w.log;
    const Nomogram &n = beam.nomogram;
    log.line("* NN =", n.X.size());
    log.line("* DD:", n.X);
    log.line(tableRule);
    log.line(scatteredBeam ? "                     РАССЕЯННОЕ  рентгеновское  излучение"
                           : "                      ПЕРВИЧНОЕ  рентгеновское  излучение");
    log.write("('                                 Umax = ',I3,' кВ')", int(s.beam));
    log.line(std::string("                              ") + s.material().heading);
    log.line("  ");
    for (const char *heading :
         {"    Толщина  Мощность тканевой                                     Кратность",
          "    защиты     поглощ-й дозы                                      ослабления",
          "      d         за защитой       K(d)         ^1/2       ^1/10       k(d)       <E>сп",
          "    [ мм ]     [мкГр*м2/ч*мА]                [ мм ]      [ мм ]                [ МэВ ]"})
        log.write("(A)", heading);
    for (std::size_t m = 0; m < n.X.size(); ++m)
        log.write("(1X,1P,E10.3,6X,E10.4,4X,E10.4,2X,E10.4,2X,E10.4,2X,E10.4,2X,E9.3)", n.X[m], beam.behind[m].dose,
                  n.K[m], n.D2[m], n.D10[m], n.k[m], beam.behind[m].meanEnergy);
    log.line(tableRule);
    log.line("* max ослабление = ", n.kmax);
    writeLayer(log, "* D10 (для AAK): ", n.tenthLayer(n.kmax));
    writeLayers(log, n);
}

void writeHead(Log &file, const Shielding &s, bool scatteredBeam, const Nomogram &n) {
    file.line(scatteredBeam ? " Защита от РАССЕЯННОГО рентгеновского излучения"
                            : " Защита от ПЕРВИЧНОГО рентгеновского излучения");
    file.line(" Напряжение Umax(кВ) =", int(s.beam));
    file.line(" Ток трубки i(мА) =", float(s.task.Tp));
    file.line(" Радиационный выход трубки (Гр*м^2)/(ч*мА) =", float(s.Po * 1e-6));
    if (s.standard()) file.line(" Трубка СТАНДАРТНАЯ");
    if (scatteredBeam) file.line(" Расстояние до отражателя F(м) =", 1.f);
    file.line(std::string(" Защита - ") + s.material().heading);
    static const char *const geometries[][2] = {
        {" 1-я геометрия расчета защиты.", " Расстояние до детектора увеличивается, до защиты не меняется."},
        {" 2-я геометрия расчета защиты.", " Расстояние до детектора не меняется, до защиты уменьшается."},
        {" 3-я геометрия расчета защиты.", " Расстояние до детектора не меняется, до защиты не влияет на d."}};
    for (const char *text : geometries[s.NGEOM - 1]) file.line(text);
    if (scatteredBeam) {
        file.line(" Угол голлиматора U (град) =", float(s.UGL));
        file.line(" Телесный угол голлиматора W (ср) =", float(s.task.W));
    }
    file.line(s.NGEOM == 1 ? " Расстояние до защиты Rз(м) =" : " Расстояние до детектора R(м) =", float(s.task.R0));
    file.line(" ДМД (мкЗв/ч) =", float(s.task.DMD));
    file.line(thickRule);
    file.line("Kmin = ", float(n.Kmin));
    file.line("Kmax = ", float(n.Kmax));
    writeLayers(file, n);
    file.line(thinRule);
}

} // namespace

void PROT_XRAYS(Tool &tool, bool scatteredBeam) {
    Shielding s(tool, scatteredBeam ? scattered : primary);
    Log &log = tool.w.log;
    s.drawPanel();
    tool.addButtons();
    do {
        s.line.ask(voltage, [&](auto U) { s.beam = *U, s.show(PanelValue::beam, int(s.beam)); });
        const int NSP = tubeNumber(s.beam);
        log.line("* Номер спектра NSP = ", NSP);
        log.line("* txt4 = ", fileCode(s.beam));
        log.line("PROT_XRAYS_STR)-  Umax(кВ) = ", s.beam);
        s.askCurrent();
        s.P0ST = airDoseRate(tubeSpectrum(NSP, false));
        logSpectrum(log, tubeSpectrum(NSP, false),
                    "* Pтс) Энергии спектра(МэВ) ESP:", "* Число интервалов спектра для Pтс NS =");
        log.line("* Радиац выход P0ST(мкГр/ч*1/м^2*1/мА)=", s.P0ST);
        s.show(PanelValue::standard1, s.P0ST * 1e-6);
        s.show(PanelValue::standard2, tables::standard_tubes[NSP - 1][1]);
        logSpectrum(log, tubeSpectrum(NSP, scatteredBeam),
                    "* Энергии спектра(МэВ) ESP:", "* Число интервалов спектра NS =");
        s.askOutput(outputHints);
        s.askMaterial();
        logShieldTables(log, s.NB);
        s.askGeometry();
        if (scatteredBeam) s.askCollimator();
        s.askDistance();
        s.askDMD();
    } while (!s.confirmed());

    s.rezfile = std::string("rx") + (scatteredBeam ? "2" : "1") + s.material().txt1 + fileCode(s.beam) + ".txt";
    if (s.task.PP < 0.99)
        s.cautions.push_back(
            {"Выход меньше стандартного: рассчитана трубка с фильтром, её излучение жёстче (Help X-RAYS)."});
    if (scatteredBeam)
        s.cautions.push_back({"Здесь рассеивает железо. Для больного вводят ток в 25 раз больше настоящего, для бетона "
                              "в 6 раз (Help X-RAYS).",
                              25});

    const BeamNomogram beam = beamNomogram(filteredTube(tubeNumber(s.beam), scatteredBeam, s.task.PP), s.NB,
                                           tables::xray_thicknesses, s.form.rules);
    logNomogram(s, scatteredBeam, beam);
    s.showLayers(beam.nomogram);
    s.showLayer(PanelValue::asymptoticK, beam.nomogram.tenthLayer(1000 / beam.nomogram.Kmin));
    s.solve(beam.nomogram);
    s.writeResults(tool.w.paths.xrays_path, [&](Log &file) { writeHead(file, s, scatteredBeam, beam.nomogram); });
}
