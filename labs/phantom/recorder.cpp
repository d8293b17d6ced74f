/*
 * Collects the particles that cross a given plane during transport, saves them as a plane source
 * file and tallies their distributions. The constructor reads and checks the task, then creates
 * the file with its header. From then on flown() examines the steps of particles and puts accepted
 * crossings into store, while append() moves store entries from NPR_WR up to whole into the file
 * and lets count() tally them. writeSurface() finally prints the tallied X, Y density as text, so
 * it covers what append() has saved and not what still waits in store. Lengths are held in cm and
 * turned to mm for people.
 */
#include "labs/phantom/recorder.h"
#include "constants/units.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "sources/checked_records.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
const std::string rule(52, '='), line(45, '-'), shortLine(29, '-');
} // namespace

std::vector<double> EvenBins::bounds() const {
    std::vector<double> all;
    for (int i = 0; i <= n; ++i) all.push_back(bound(i));
    return all;
}

// Intervals include their upper bound, and a value a hair above a bound through rounding still
// counts as on it. With first 0, width 0.5 and n 4, the value 1.0 gives ceil(2 - 0.000001) = 2,
// index 1, and 1.2 gives 3, index 2. Values outside the range go to the first or last interval. n
// must be at least 1 for the clamp to be valid.
std::size_t EvenBins::find(double value) const {
    constexpr double onBound = 1e-6; // of a width
    return std::size_t(std::clamp(std::ceil((value - first) / width - onBound), 1., double(n))) - 1;
}

bool RecorderTask::keeps(int NP) const { return belongs(NP, NP_PART); }

bool RecorderTask::drawsSurface(int NP) const { return belongs(NP, NP_SQPI); }

// read() logs NP_ISTDAT, so that is set before it; create() needs the file name, sizes and bins
// that read() fills.
Recorder::Recorder(RecordReader &in, int NP_ISTDAT, std::span<const double> ZP, double XY_MAX,
                   const std::filesystem::path &folder, Log &log) {
    task.NP_ISTDAT = NP_ISTDAT;
    read(in, ZP, XY_MAX, folder, log);
    create(log);
}

void Recorder::read(RecordReader &in, std::span<const double> ZP, double XY_MAX, const std::filesystem::path &folder,
                    Log &log) {
    CheckedRecords block{in, log, "PHANTOM_ISTDAT"};
    log.line(rule);
    log.line("PHANTOM_ISTDAT)  БУДЕТ СОЗДАН ФАЙЛ ПЛОСКОГО ИСТОЧНИКА");
    std::string name = trimmed(part(in.line("имя файла источника"), 0, 20));
    block.require(!name.empty(), "ОШИБКА! Нет имени файла источника");
    task.nam_istdat = folder / storedPath(name).filename(); // no task writes elsewhere
    log.line("ИМЯ  nam_istdat: ", task.nam_istdat.string());
    task.tit_istdat = part(in.line("заголовок файла источника"), 0, 80);
    log.line("ЗАГОЛОВОК  tit_istdat: ", task.tit_istdat);
    log.line(line);
    log.line(task.NP_ISTDAT == 1 ? "После заполнения файла ПИ расчет будет закончен"
                                 : "После заполнения файла ПИ расчет будет продолжен");
    log.line(line);

    block.read("номер зоны, место по Z (мм) и тип площади ПИ", task.NZON_ISTDAT, task.Z_ISTDAT, task.NTYP_PI);
    log.line("Номер зоны по Z NZON_ISTDAT=", task.NZON_ISTDAT);
    log.line("Место области по Z Z_ISTDAT(мм)=", task.Z_ISTDAT);
    task.Z_ISTDAT *= mm;
    // A negative zone becomes 0 here, since it would wrap to a huge number as size_t; the test
    // below then refuses it. Zone NZ lies between ZP[NZ - 1] and ZP[NZ].
    auto NZ = std::size_t(std::max(task.NZON_ISTDAT, 0));
    constexpr double near = 1e-9; // cm
    block.require(NZ >= 1 && NZ < ZP.size() && task.Z_ISTDAT >= ZP[NZ - 1] - near && task.Z_ISTDAT <= ZP[NZ] + near,
                  "!!!ОШИБКА! Z кордината ПИ не в заданной зоне! ИСПРАВЬ!");
    // A plane within rounding of a face is moved exactly onto it, because the next line and
    // flown() compare Z with ==.
    for (std::size_t face : {NZ - 1, NZ})
        if (std::fabs(task.Z_ISTDAT - ZP[face]) <= near) task.Z_ISTDAT = ZP[face];
    // The zone a particle is in just ahead of the plane. For a plane at ZP[2] it is 2 whether the
    // task names zone 3, whose lower face that is, or zone 2, whose upper face it is.
    before = task.Z_ISTDAT == ZP[NZ - 1] ? task.NZON_ISTDAT - 1 : task.NZON_ISTDAT;
    log.line("Тип площади ПИ (0-круг,1- прямоугольник)=", task.NTYP_PI);
    block.require(task.NTYP_PI == RecorderTask::circle || task.NTYP_PI == RecorderTask::rectangle,
                  "ОШИБКА! Неверен тип площади ПИ");
    const bool round = task.NTYP_PI == RecorderTask::circle;
    if (round) {
        task.R_ISTDAT = block.value("радиус области (мм)");
        log.line("Радиус области по R R_ISTDAT(мм)=", task.R_ISTDAT);
        task.R_ISTDAT *= mm;
        block.require(task.R_ISTDAT > 0, "ОШИБКА! Радиус области не больше 0");
    } else {
        block.read("размеры DX, DY области (мм)", task.DX, task.DY);
        log.line("Размеры DX, DY прямоугольного ПИ(мм):", task.DX, task.DY);
        task.DX *= mm, task.DY *= mm;
        block.require(std::max(task.DX, task.DY) <= XY_MAX + near,
                      "ОШИБКА! Размеры площади ПИ выходят за размеры зоны");
        block.require(task.DX > 0 && task.DY > 0, "ОШИБКА! Размеры площади ПИ не больше 0");
    }

    block.read("число частиц в источнике и их тип", task.NPR_MAX, task.NP_PART);
    // A negative number becomes 0, which lets the run go on with no particle stored.
    task.NPR_MAX = std::max<std::int64_t>(task.NPR_MAX, 0);
    log.line("MAX число частиц в источнике =", task.NPR_MAX);
    log.line(shortLine);
    std::int64_t kB = task.NPR_MAX / 16; // 64 bytes a particle
    if (kB < 1024)
        log.line("Источнику нужно ОП (кб):", kB);
    else
        log.line("Источнику нужно ОП (Мб):", kB / 1024);
    log.line(shortLine);
    constexpr const char *kept[] = {"Сохраняем только фотоны NP_PART=",
                                    "Сохраняем только электроны NP_PART=",
                                    "Сохраняем только позитроны NP_PART=",
                                    "Сохраняем только протоны NP_PART=",
                                    "Сохраняем только электроны+позитроны NP_PART=",
                                    "Сохраняем все частицы NP_PART="};
    // Has to hold before kept[] is indexed with NP_PART.
    block.require(task.NP_PART >= 0 && task.NP_PART <= 5, "ОШИБКА! Неверен NP_PART");
    log.line(kept[task.NP_PART], task.NP_PART);

    block.read("EMAX_SP, EMING_SP, EMINE_SP (МэВ) и TET_POR", task.EMAX_SP, task.EMING_SP, task.EMINE_SP, task.TET_POR);
    log.line("MAX энергия всех спектров(МэВ) EMAX_SP=", task.EMAX_SP);
    log.line("MIN энергия спектров фотонов(МэВ) EMING_SP=", task.EMING_SP);
    log.line("MIN энергия спектров e- e+ p(МэВ) EMINE_SP=", task.EMINE_SP);
    log.line("MAX угол teta записываемых частиц (град) =", task.TET_POR);
    log.line("Пороговое значение COS(TET_POR) =", std::cos(task.TET_POR * degree));
    block.require(task.EMAX_SP > std::max(task.EMING_SP, task.EMINE_SP),
                  "ОШИБКА! EMAX_SP не больше EMING_SP, EMINE_SP");
    block.require(task.TET_POR > 0 && task.TET_POR <= 180, "ОШИБКА! Неверен TET_POR");

    // Checks a number of intervals before dividing by it, then spreads them evenly: 60 intervals
    // from 0 to 6 MeV are 0.1 wide. The callers have already made sure that the upper end lies
    // above the lower one, so the width is positive.
    auto bins = [&](const char *label, int n, int most, const char *trouble, double from, double to) {
        log.line(label, n);
        if (n > most) log.line(trouble, most);
        block.require(n <= most, std::string(trouble) + " " + std::to_string(most));
        block.require(n >= 1, "ОШИБКА! Нет интервалов: " + std::string(label) + std::to_string(n));
        return EvenBins{from, (to - from) / n, n};
    };
    int NING_SP = 0, NINE_SP = 0, NIN_UG = 0;
    block.read("числа интервалов NING_SP, NINE_SP, NIN_UG", NING_SP, NINE_SP, NIN_UG);
    constexpr const char *manyE = "ОШИБКА! Число интервалов спектра больше MAX=";
    task.photons = bins("Число интервалов спектра фотонов NING_SP=", NING_SP, 400, manyE, task.EMING_SP, task.EMAX_SP);
    task.charged = bins("Число интервалов спектра e- e+ p NINE_SP=", NINE_SP, 400, manyE, task.EMINE_SP, task.EMAX_SP);
    task.angles = bins("Число интервалов углового распред-я частиц   NIN_UG=", NIN_UG, 100,
                       "ОШИБКА! Число интервалов углового распр. больше MAX=", 0, task.TET_POR);
    // The next record depends on the shape: one number for a circle, three for a rectangle.
    // NP_SQPI is therefore read for rectangles alone.
    if (round) {
        task.radii = bins("Число интервалов радиального распред-я частиц NIN_RAD=", block.value<int>("число NIN_RAD"),
                          100, "ОШИБКА! Число интервалов радиального распр. больше MAX=", 0, task.R_ISTDAT);
    } else {
        int NINX_PI = 0, NINY_PI = 0;
        block.read("числа интервалов NINX_PI, NINY_PI и NP_SQPI", NINX_PI, NINY_PI, task.NP_SQPI);
        log.line("Число интервалов  по X и Y площади прямоуг. ист.:", NINX_PI, NINY_PI);
        task.x =
            bins("NINX_PI=", NINX_PI, 1000, "ОШИБКА! Число интервалов распр-я по X больше MAX=", -task.DX, task.DX);
        task.y =
            bins("NINY_PI=", NINY_PI, 1000, "ОШИБКА! Число интервалов распр-я по Y больше MAX=", -task.DY, task.DY);
        log.line("Признак создания поверхностного распределения ПИ NP_SQPI=", task.NP_SQPI);
        log.line("NP_SQPI: -1 не создаем, 0 для фотонов, 1 элект-в, 2 позит-в, 3 протонов");
        // writeSurface() picks its title by NP_SQPI from a list with entries 0 to 4, hence the
        // upper limit; a negative value means no surface.
        block.check(task.NP_SQPI <= 4, "Неверно NP_SQPI");
    }
    log.line(rule);

    auto show = [&](const char *label, const std::vector<double> &bounds) {
        log.line(label);
        log.write("(7(1P,E11.3))", bounds);
    };
    show("Границы интервалов спектра фотонов (МэВ):", task.photons.bounds());
    show("Границы интервалов спектров заряж-х частиц (МэВ):", task.charged.bounds());
    show("Границы интервалов угловых распределений (град):", task.angles.bounds());
    std::vector<double> cosines = task.angles.bounds();
    for (double &angle : cosines) angle = std::cos(angle * degree);
    show("Границы интервалов угловых распределений (COS):", cosines);
    if (round) {
        show("Границы интервалов радиальных распределений (см):", task.radii.bounds());
    } else {
        show("Границы интервалов распределений по X (см):", task.x.bounds());
        show("Границы интервалов распределений по Y (см):", task.y.bounds());
    }
}

void Recorder::create(Log &log) {
    try {
        // Room for the whole source is taken before transport starts, so that a lack of memory
        // shows at once. flown() keeps the store within NPR_MAX.
        store.reserve(std::size_t(task.NPR_MAX));
    } catch (const std::exception &) {
        log.line("!!! ОШИБКА размещения массива источника PHAN_ISTDAT");
        log.line("--- NPR_MAX=", task.NPR_MAX);
        throw LabStop("Ошибка размещения массива источника PHAN_ISTDAT. STOP!");
    }
    log.line("*** Массив источника PHAN_ISTDAT размещен!");
    try {
        file.emplace(task.nam_istdat, FramedFile::Mode::create);
    } catch (const LabStop &) {
        log.line("PHANTOM_ISTDAT) ОШИБКА создания nam_istdat!");
        log.line("      УДАЛИ/ПЕРЕИМЕНУЙ СТАРЫЙ ФАЙЛ!");
        throw LabStop("  ERROR open nam_istdat in PHANTOM_ISTDAT!\n     Remove/rename an old file. \n" +
                          task.nam_istdat.filename().string(),
                      "  Create nam_istdat ");
    }
    log.line("*** Открыт файл ", task.nam_istdat.string());
    log.line(rule);

    constexpr std::size_t width = 80;
    file->write("phan_istcalc", width);
    file->write(task.tit_istdat, width);
    file->write(formatted("('Z(cm)=',2X,1P,E10.4)", task.Z_ISTDAT), width);
    if (task.NTYP_PI == RecorderTask::circle)
        file->write(formatted("('0 Источник круглый R(mm)=',1X,1P,E10.4)", task.R_ISTDAT / mm), width);
    else
        file->write(formatted("('1 Источник прямоугольный DX,DY(mm):',2X,E10.4,1X,E10.4)", task.DX / mm, task.DY / mm),
                    width);
    file->write("REAL(NP), E(MeV), X(cm), Y(cm), Wx, Wy, Wz, Q", width);
    // The summary record, empty for now, has to be the last in the file: append() steps back over
    // it and writes the first particles in its place.
    write({0, 0, task.Z_ISTDAT, task.R_ISTDAT, task.DX, task.DY, 0, 0});
    file->flush();

    for (RecorderTally &tally : tallies) {
        // Photons and charged particles have bins of their own but share one tally type, so SP is
        // made long enough for the larger number of them.
        tally.SP.resize(std::size_t(std::max(task.photons.n, task.charged.n)));
        tally.UG.resize(std::size_t(task.angles.n)), tally.RAD.resize(std::size_t(task.radii.n));
        tally.XD.resize(std::size_t(task.x.n)), tally.YD.resize(std::size_t(task.y.n));
    }
    if (task.NP_SQPI >= 0) {
        surface.resize(std::size_t(task.x.n) * std::size_t(task.y.n));
        log.line("*** Массив DAT_SQPI размещен!");
    }
}

// Takes one step, from t.particle to t.secondary, and stores the particle if the step crosses the
// plane forward. The start must lie in the zone ahead of the plane and strictly before it, so a
// later step that begins on or behind the plane does not record the same crossing again. Kind,
// energy, area and angle are tested after that, with the values at the plane.
void Recorder::flown(const Transport &t) {
    const Particle &p = t.particle, &end = t.secondary;
    if (p.NZ != before || p.WZ <= 0 || p.Z >= task.Z_ISTDAT) return;
    // A step that ends exactly on the plane counts just when the particle has changed its zone
    // there.
    if (end.Z < task.Z_ISTDAT || (end.Z == task.Z_ISTDAT && end.NZ == p.NZ)) return; // it only touches the plane
    if (!task.keeps(p.NP)) return;
    // Share of the step up to the plane. The tests above make end.Z greater than p.Z, so the
    // divisor is positive: from Z 9 to 13 with the plane at 10 it is 0.25, and X going from 2 to 6
    // is 3 there.
    double c = (task.Z_ISTDAT - p.Z) / (end.Z - p.Z);
    auto there = [c](double before, double after) { return before + (after - before) * c; };
    RecordedParticle one{double(p.NP), p.E, there(p.X, end.X), there(p.Y, end.Y), p.WX, p.WY, p.WZ, p.Q};
    bool photon = p.NP == Particle::photon;
    // A charged particle loses energy and turns along its step, so both are interpolated: 5 MeV
    // falling to 4.8 is 4.95 at a quarter of the way. A photon keeps its starting values.
    if (!photon) {
        one.E = there(p.E, end.E);
        one.WX = there(p.WX, end.WX), one.WY = there(p.WY, end.WY), one.WZ = there(p.WZ, end.WZ);
    }
    // The lower limit is excluded for both kinds, the upper one for charged particles alone: with
    // EMAX_SP 6 a photon of exactly 6 MeV is kept, an electron of 6 MeV is dropped.
    if (photon ? one.E <= task.EMING_SP || one.E > task.EMAX_SP : one.E <= task.EMINE_SP || one.E >= task.EMAX_SP)
        return;
    bool inside = task.NTYP_PI == RecorderTask::circle ? std::hypot(one.X, one.Y) <= task.R_ISTDAT
                                                       : std::fabs(one.X) < task.DX && std::fabs(one.Y) < task.DY;
    // The cosine falls as the angle grows, so a limit of 30 degrees asks for WZ above 0.866. A
    // particle exactly at the limit is left out.
    if (!inside || one.WZ <= std::cos(task.TET_POR * degree)) return;
    // The message appears with the first particle that finds no room, and once. NIST_LAST stays at
    // the history of the last particle stored.
    if (std::int64_t(store.size()) >= task.NPR_MAX) {
        if (full) return;
        full = true;
        t.log.line(std::string(37, '*'));
        t.log.line("PHANTOM_ISTDAT) ФАЙЛ ПЛОСКОГО ИСТОЧНИКА ЗАПОЛНЕН! NIST=", t.NIST);
        t.log.line(std::string(37, '*'));
        return;
    }
    store.push_back(one);
    NIST_LAST = t.NIST;
}

// Brings the file up to date with the store. With NPR_WR 100 and whole 150 it steps back over the
// summary, writes entries 100 to 149 and closes with a new summary, so the file is complete again
// after each successful call. Nothing happens when there are no new entries or when an earlier
// failure has dropped the file. whole must not exceed the size of the store.
void Recorder::append(const Transport &t) {
    if (!file || NPR_WR >= whole) return;
    try {
        file->stepBack();
        for (std::size_t i = NPR_WR; i < whole; ++i) write(store[i]);
        double n = double(whole), last = double(NIST_LAST);
        // Same place as the empty summary of create(), now with the number of particles, the
        // history of the last one stored and the histories run so far.
        write({n, last, task.Z_ISTDAT, task.R_ISTDAT, n, last, n, double(t.NIST)});
        file->flush();
    } catch (const LabStop &stop) {
        t.log.line("PHANTOM_ISTDAT) Нет записи в файл ист-ка! NIST=", t.NIST);
        t.log.line(stop.what());
        file.reset(); // what it holds is not known any more
        return;
    }
    // Runs after the flush has succeeded, so the tallies hold no particle whose writing failed.
    // The loop also moves NPR_WR up to whole, where the next call starts.
    for (; NPR_WR < whole; ++NPR_WR) count(store[NPR_WR]);
}

void Recorder::count(const RecordedParticle &one) {
    // The kind is stored as a double; the 0.1 keeps the cut to int from giving the number below.
    int NP = int(one.NP + 0.1);
    RecorderTally &tally = tallies[std::size_t(NP)];
    // N counts particles, while QSUM and the distributions add up their weights Q.
    tally.N += 1, tally.QSUM += one.Q;
    tally.SP[(NP == Particle::photon ? task.photons : task.charged).find(one.E)] += one.Q;
    // Rounding can leave WZ slightly above 1, for which acos would give NaN.
    tally.UG[task.angles.find(std::acos(std::min(one.WZ, 1.)) / degree)] += one.Q;
    if (task.NTYP_PI == RecorderTask::circle) {
        tally.RAD[task.radii.find(std::hypot(one.X, one.Y))] += one.Q;
        return;
    }
    std::size_t i = task.x.find(one.X), j = task.y.find(one.Y);
    tally.XD[i] += one.Q, tally.YD[j] += one.Q;
    // Y runs fastest: with 50 intervals along Y, interval 2 in X and 3 in Y is element 103.
    // writeSurface() cuts its rows by the same rule.
    if (task.drawsSurface(NP)) surface[i * std::size_t(task.y.n) + j] += one.Q;
}

// Returns an empty string both on success and when there is nothing to print, otherwise the text
// of the trouble, which is left to the caller to show.
std::string Recorder::writeSurface(const Transport &t, bool decays) {
    if (surface.empty()) return "";
    std::int64_t c = 0;
    for (int NP = 0; NP < 4; ++NP)
        if (task.drawsSurface(NP)) c += tallies[std::size_t(NP)].N;
    t.log.line("PHANTOM_ISTDAT(6) NP_SQPI,i:", task.NP_SQPI, c);
    // With 100 particles or fewer no file is made, and this is not reported as trouble.
    if (c <= 100) return "";

    std::filesystem::path nam_sqrpi = task.nam_istdat;
    // Added to the full name, so a source a.dat gets a.dat.sur beside it. An existing file of that
    // name is left alone and reported.
    nam_sqrpi += ".sur";
    constexpr const char *trouble = "ERROR open nam_sqrpi (***.sur)! Remove/rename an old file.";
    if (std::filesystem::exists(onDisk(nam_sqrpi))) return trouble;
    try {
        Log out;
        out.replace(nam_sqrpi);
        const std::string dashes(80, '-'), part(16, '-');
        out.line("Пространственное распределение прямоугольного плоского источника(ПИ)");
        constexpr const char *whose[] = {"                ФОТОНОВ", "               ЭЛЕКТРОНОВ",
                                         "               ПОЗИТРОНОВ", "                ПРОТОНОВ",
                                         "         ЭЛЕКТРОНОВ+ПОЗИТРОНОВ"};
        out.line(whose[task.NP_SQPI]);
        out.line("Данные из файла ПИ:", task.nam_istdat.string());
        out.write("(A)", dashes);
        out.line(decays ? "      ПЕРВИЧНЫЙ ИСТОЧНИК - РАДИОНУКЛИД (phan_istrad)"
                        : "          ОБЫЧНЫЙ ПЕРВИЧНЫЙ ИСТОЧНИК");
        out.line(decays ? "    Поэтому нормировка не на 1 частицу, а на 1 распад!"
                        : "           Нормировка на 1 частицу!");
        out.line(decays ? "           1 история = 1 распад" : "           1 история = 1 частица");
        out.write("(A)", dashes);
        out.line("  Число частиц в ПИ =", c);
        out.line("      Число историй =", t.NIST);
        // Particles in the source per history: 5000 from 1000000 histories give 0.005.
        out.line(" Вклад (вес) на одну первичную частицу =", float(double(c) / double(t.NIST)));
        out.write("(A)", dashes);
        out.line("MAX энергия частиц (МэВ) =", float(task.EMAX_SP));
        if (task.NP_SQPI == Particle::photon)
            out.line("MIN энергия спектра фотонов(МэВ)=", float(task.EMING_SP));
        else if (task.NP_SQPI == Particle::proton)
            out.line("MIN энергия спектра протонов(МэВ)=", float(task.EMINE_SP));
        else
            out.line("MIN энегия спектров e- e+ (МэВ)=", float(task.EMINE_SP));
        out.line("MAX полярный угол teta частиц(град)=", float(task.TET_POR));
        out.write("(A)", dashes);
        out.line("Размеры ПИ по X, Y от оси симметрии Z (мм):");
        out.line(" по X =", float(task.DX / mm));
        out.line(" по Y =", float(task.DY / mm));
        for (auto [axis, bins] : {std::pair("X", &task.x), std::pair("Y", &task.y)}) {
            std::vector<double> bounds = bins->bounds(), centres;
            for (int i = 0; i < bins->n; ++i) centres.push_back((bins->bound(i) + bins->width / 2) / mm);
            for (double &bound : bounds) bound /= mm;
            out.line(part);
            out.line(" Число интервалов площади ПИ по ", axis, " =", bins->n);
            out.line(" Ширина интервала ПИ по ", axis, " (мм) =", float(bins->width / mm));
            out.line(" Значения границ интервалов ПИ по ", axis, " (мм):");
            // 1001 values fit on the line because read() allows 1000 intervals, which have one
            // more bound than intervals.
            out.write("(1X,1001(1P,E11.3))", bounds);
            out.line(" Значения центров интервалов ПИ по ", axis, " (мм):");
            out.write("(1X,1000(1P,E11.3))", centres);
        }
        double area = task.x.width * task.y.width;
        out.write("(A)", dashes);
        out.line(" Площадь ячейки см^2 =", float(area));
        out.write("(A)", dashes);
        out.line(" Плотность X,Y распределения частиц ПИ");
        out.line("            гистограмма по X и Y");
        out.line("            частиц/(см^2*историю)");
        out.line("X  Y->");
        out.line("\x19");
        out.write("(A)", dashes);
        auto rowSize = std::size_t(task.y.n);
        for (std::size_t i = 0; i < std::size_t(task.x.n); ++i) {
            std::vector<double> row(surface.begin() + std::ptrdiff_t(i * rowSize),
                                    surface.begin() + std::ptrdiff_t((i + 1) * rowSize));
            // Summed weight becomes density per cm^2 and history: 40 in a cell of 0.04 cm^2 after
            // 1000000 histories is 40 / 40000 = 0.001. A printed row is one X interval with Y
            // running along it.
            for (double &value : row) value /= area * double(t.NIST);
            out.write("(1X,1000(1P,E11.3))", row);
        }
        out.close();
    } catch (const LabStop &stop) { return stop.what(); }
    t.log.line("Файл пространственного распределения прямоугольного ПИ создан");
    t.log.line(std::string(48, '-'));
    return "";
}
