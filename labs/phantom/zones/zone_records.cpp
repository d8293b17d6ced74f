#include "labs/phantom/zones/zone_records.h"
#include "constants/units.h"
#include "labs/phantom/zones/zone_reader.h"
#include "scoring/task_file.h"

static const std::string rule(23, '='), dashes(17, '-');

void ZoneReader::header() {
    log.line("PHANTOM_BDOBJ) Данные для геометрии");
    phantom.NCOL_SB = readColours(in, matter, 17, "(8(I5,I4))");
    phantom.NBZ_NO = in.value<int>("номер вещества, которое не рисовать, NBZ_NO");
    log.line("Hомер вещества, которое НЕ РИСОВАТЬ в G3. NBZ_NO=", phantom.NBZ_NO);
    phantom.XY_MAX = in.value("полуразмер всех зон XY_MAX (мм)");
    log.line("-max размер всех зон по X и Y от оси XY_MAX(мм)=", phantom.XY_MAX);
    if (!(phantom.XY_MAX > 0 && phantom.XY_MAX <= 1e9))
        refuse("PHANTOM_BDOBJ) ОШИБКА! XY_MAX должен быть больше 0 и не больше 1e9 мм");
    log.line(rule);

    MainDetector &d = detector;
    in.read("числа слоёв детектора NLAY_Z, NX_DET, NY_DET", d.NLAY_Z, d.NX_DET, d.NY_DET);
    log.line("  Число слоев дет-ра по Z NLAY_Z=", d.NLAY_Z);
    log.line("  Число интервалов детектора по X NX_DET=", d.NX_DET);
    log.line("  Число интервалов детектора по Y NY_DET=", d.NY_DET);
    const struct {
        int n;
        const char *axis;
    } counts[] = {{d.NLAY_Z, "Z"}, {d.NX_DET, "X"}, {d.NY_DET, "Y"}};
    for (auto [n, axis] : counts)
        if (n > 1000) refuse("!!! ОШИБКА! Число слоев детектора по " + std::string(axis) + " > max", "  max =", 1000);
    log.line(rule);

    phantom.LZ = in.value<int>("число зон LZ");
    log.line("-Число слоёв по Z: LZ=", phantom.LZ);
    if (phantom.LZ > Phantom::NZON_MAX) refuse("!!! ОШИБКА! Число слоев по Z > max", "  max = NZON_MAX");
    if (phantom.LZ < 1) refuse("!!! ОШИБКА! Нет зон: LZ < 1");
    phantom.zones.assign(std::size_t(phantom.LZ) + 1, {});
}

void ZoneReader::zone(int i) {
    number = i, z = &phantom.zone(i);
    const std::string name = "зона " + std::to_string(i) + ": ";
    const int type = in.value<int>(name + "тип");
    auto kind = std::find_if(kinds.begin(), kinds.end(), [&](const ZoneKind &k) { return k.type == type; });
    if (kind == kinds.end()) refuse("PHANTOM_BDOBJ) ОШИБКА! Неверный тип зоны:", "  № зоны, тип:", i, type);
    z->NTYPE_Z = kind->type;
    log.line(kind->title);

    std::string names = name;
    for (const ZoneWord &word : kind->record)
        names += std::string(&word == kind->record.data() ? "" : ", ") + word.name;
    std::vector<double> line = in.values(names, int(kind->record.size()));
    for (std::size_t k = 0; k < line.size(); ++k) {
        const ZoneWord &word = kind->record[k];
        if (word.size) {
            z->*word.size = line[k];
        } else {
            if (line[k] != std::round(line[k]) || std::abs(line[k]) > 1e6)
                in.in.refuse(name + word.name + ", целое число");
            z->*word.number = int(line[k]);
        }
    }
    if (!(z->TZON > 0)) refuse("PHANTOM_BDOBJ) ОШИБКА! Толщина зоны должна быть больше 0", "  № зоны:", i);
    (this->*kind->check)();
    log.line(dashes);
}

namespace {

void toCentimetres(Phantom &phantom) {
    phantom.XY_MAX *= mm;
    for (PhantomZone &z : phantom.zones)
        for (double *length :
             {&z.TZON, &z.OXO, &z.OYO, &z.DXP, &z.DYP, &z.R1, &z.R2, &z.DWFRAME, &z.HL_CYL, &z.ZC_PRL2, &z.T_PRL2})
            *length *= mm;
}

void settleBeamDetector(const Phantom &phantom, const Matter &matter, BeamDetector &beam) {
    if (beam.NBD == 0) return;
    const PhantomZone &z = phantom.zone(beam.NZ);
    if (z.NZS_BD >= 1 && z.NZS_BD < beam.NZ) beam.DIST_BD = phantom.front(beam.NZ) - phantom.front(z.NZS_BD);
    double area = z.NTYPE_Z == PhantomZone::squareBeamDetector ? 4 * z.DXP * z.DXP : std::numbers::pi * z.R1 * z.R1;
    beam.M_BD = area * z.TZON * matter[z.NB_INS].RO;
}

} // namespace

void PHANTOM_BDOBJ(RecordReader &reader, const Matter &matter, Log &log, Phantom &phantom, MainDetector &detector,
                   BeamDetector &beam) {
    ZoneReader objects(reader, matter, log, phantom, detector);
    objects.header();
    for (int i = 1; i <= phantom.LZ; ++i) {
        objects.zone(i);
        if (phantom.zone(i).hasBeamDetector()) ++beam.NBD, beam.NZ = i, beam.line = reader.lineRead();
    }
    log.line(rule);
    log.line("  № зоны  толщина(мм)");
    std::vector<double> planes{0};
    for (int i = 1; i <= phantom.LZ; ++i) {
        log.write("(I7,F13.4)", i, phantom.zone(i).TZON);
        planes.push_back(planes.back() + phantom.zone(i).TZON);
    }
    log.line("-Координаты границ по Z (мм):");
    log.line(planes);
    log.line("Номер отображаемой зоны по Z для геом-и (XY) NZCZ=", phantom.LZ);
    for (int i = 1; i <= phantom.LZ; ++i) {
        const PhantomZone &z = phantom.zone(i);
        if (!z.hasCone() || z.R1 == z.R2) continue;
        log.line(rule);
        log.line("Смещение конуса(" + std::to_string(z.NTYPE_Z) + ") по Z в зоне i. i,dZ(мм):", i,
                 planes[std::size_t(i) - 1] - z.R1 * z.TZON / (z.R2 - z.R1));
        log.line(rule);
    }
    toCentimetres(phantom);
    phantom.build();
    for (int NB = 1; NB <= matter.constants.KCB; ++NB) phantom.solid.push_back(matter[NB].RO > 0.01);

    if (!detector) {
        log.line("***********  ОСНОВНОГО ДЕТЕКТОРА НЕТ! ************");
    } else {
        log.line("************ ОСНОВНОЙ ДЕТЕКТОР ЕСТЬ! *************");
        CheckedRecords{reader, log, "PHANTOM_BDOBJ"}.check(
            detector.NLAY_Z >= 1 && detector.NX_DET >= 1 && detector.NY_DET >= 1,
            "Числа слоёв детектора NLAY_Z, NX_DET, NY_DET должны быть больше 0");
        detector.settle(phantom, matter);
        detector.write(log);
    }
    log.line(std::string(51, '='));
    settleBeamDetector(phantom, matter, beam);
    if (beam.NBD == 0) return;
    log.line("  ДЕТЕКТОР ПУЧКА (ПРОГРАММНЫЙ) ЕСТЬ!");
    log.line(phantom.zone(beam.NZ).NTYPE_Z == PhantomZone::squareBeamDetector ? " Детектор прямоугольный"
                                                                              : " Детектор круглый");
    log.line(" Масса воксела детектора(г) =", float(beam.M_BD));
    log.line(" Коэффициент пересчета МэВ -> Гр =", float(grayPerMeV / beam.M_BD));
    log.line(rule);
}
