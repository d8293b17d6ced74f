#include "sources/beam.h"
#include "constants/units.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "sources/checked_records.h"
#include "tables/brems_bounds.h"
#include "tables/brems_values.h"
#include "tables/xray_bounds.h"
#include "tables/xray_values.h"
#include <algorithm>
#include <atomic>

namespace {

constexpr int intervalRoom = 60;
constexpr double brems[8] = {1, 3, 6, 10, 15, 30, 50, 100};          // Emax of the rows, MeV
constexpr double tubes[8] = {75, 100, 150, 200, 250, 300, 350, 400}; // Umax, kV

/// Row of the built-in spectrum with the key E0 (energies within 0.01 MeV, voltages within 0.1 kV), or -1.
int rowOf(const BeamSource &source) {
    bool tube = source.num_ist_e == BeamSource::xrayTube;
    const double *keys = tube ? tubes : brems, key = tube ? 1000 * source.E0 : source.E0, near = tube ? 0.1 : 0.01;
    auto found = std::find_if(keys, keys + 8, [&](double k) { return std::fabs(k - key) < near; });
    return found == keys + 8 ? -1 : int(found - keys);
}

/// Places behind the last bound hold 0.
template <std::size_t columns> Distribution builtIn(const double (&bounds)[columns], const double (&heights)[columns]) {
    auto last = std::max_element(bounds, bounds + columns);
    return {{bounds, last + 1}, {heights, heights + (last - bounds)}};
}

void readSpectrum(BeamSource &source, const std::filesystem::path &file, Log &log) {
    if (!std::filesystem::exists(onDisk(file))) {
        log.line("!!! ОШИБКА ввода заданного спектра в FN_IST.");
        log.line("spectr_path = ", file.string());
        throw LabStop("No file spectrum.dat !");
    }
    RecordReader in(file);
    CheckedRecords block{in, log};
    int NES = block.value<int>("число интервалов спектра");
    block.require(NES <= intervalRoom, " ОШИБКА! Число интервалов гистограммы спектра > 60");
    block.require(NES > 0, " ОШИБКА! Спектр без интервалов");
    auto bounds = block.ascending("границы интервалов спектра (МэВ)", NES + 1);
    source.spectrum = Distribution(bounds, block.values("высоты гистограммы спектра", NES));
    block.require(bounds[0] >= 0 && source.spectrum.drawable(), " ОШИБКА! Отрицательные значения или пустой спектр");
    source.E0 = bounds.back();
}

void logSpectrum(const BeamSource &source, Log &log) {
    const Distribution &spectrum = source.spectrum;
    std::vector<double> given = spectrum.density;
    for (double &height : given) height *= spectrum.area;
    log.line("--- Введенные спектры:");
    log.line("NES = ", given.size());
    log.line("e_ist (МэВ) : ", spectrum.x);
    log.line("----- s_ist : ", given);
    log.line("Площадь под гистограммой (фотонов/электрон) SNGE=", spectrum.area);
    log.line("--- Плотность распределения:", spectrum.density);
    log.line("Интегр. от пл. распр.=", spectrum.F.back());
    log.line("--- Функция распределения:", spectrum.F);
    log.line("--- <E> ист. МэВ = ", source.meanEnergy);
    if (source.num_ist_e == BeamSource::xrayTube) log.line("Eэфф (МэВ)=", source.effectiveEnergy);
    log.line("- e_min,e_max,DEE:", spectrum.x.front(), spectrum.x.back(), spectrum.width());
}

/// What both samplers give alike; the particle starts in the first zone, wherever its point lies.
/// `shown` more of them are to stand in the log.
void finish(const BeamSource &source, SourceParticle &p, std::atomic<int> &shown, Log &log) {
    p.NP = source.NP0;
    p.X = source.X0, p.Y = source.Y0, p.Z = source.Z0;
    if (shown > 0) --shown, logParticle(log, p);
}

} // namespace

bool hasSpectrum(const BeamSource &source) { return rowOf(source) >= 0; }

std::string builtInSpectra(const BeamSource &source) {
    const bool tube = source.num_ist_e == BeamSource::xrayTube;
    std::string all;
    for (double key : tube ? tubes : brems) all += (all.empty() ? "" : ", ") + std::to_string(int(key));
    return all + (tube ? " кВ" : " МэВ");
}

Direction directionOf(double teta, double fi) {
    auto exact = [](double cosine) { return std::fabs(cosine) < 1e-10 ? 0 : cosine; };
    double sine = std::sin(teta * degree);
    return {sine * exact(std::cos(fi * degree)), sine * std::sin(fi * degree), exact(std::cos(teta * degree))};
}

Direction drawInCone(const Direction &axis, double cosine, Random &random) {
    double mu = cosine + (1 - cosine) * random.RANDD();
    return SDA(axis, mu, drawAzimuth(random));
}

SourceParticle IST_ORV(const BeamSource &source, Random &random, Log &log) {
    static std::atomic<int> shown = 2; // since the program started
    SourceParticle p;
    p.E = source.E0;
    p.direction() = source.num_angl == BeamSource::pencil ? source.axis : drawInCone({}, source.COS_UGK, random);
    finish(source, p, shown, log);
    return p;
}

SourceParticle FN_IST(const BeamSource &source, Random &random, Log &log) {
    static std::atomic<int> shown = 3; // since the program started
    SourceParticle p;
    const Distribution &spectrum = source.spectrum;
    if (source.num_ist_e == BeamSource::mono) {
        p.E = source.E0;
    } else if (source.NSW == 0) {
        p.E = spectrum.draw(random);
    } else {
        p.E = spectrum.x.front() + spectrum.width() * random.RANDD();
        p.WIST = spectrum.width() * spectrum.densityAt(p.E);
    }
    p.direction() =
        source.num_angl == BeamSource::pencil ? source.axis : drawInCone(source.axis, source.COS_UGK, random);
    p.Q = source.Q0 * p.WIST;
    finish(source, p, shown, log);
    return p;
}

void loadSpectrum(BeamSource &source, const std::filesystem::path &labFolder, Log &log) {
    const int row = rowOf(source);
    switch (source.num_ist_e) {
    case BeamSource::mono: return;
    case BeamSource::bremsstrahlung:
        log.line("--FN_IST) ИСТОЧНИК Тормозное излучение");
        if (row >= 0)
            source.spectrum = builtIn(tables::brems_bounds[row], tables::brems_values[row]);
        else
            log.line("!!! ОШИБКА определения энергии источника ТИ");
        break;
    case BeamSource::xrayTube:
        log.line("--FN_IST) ИСТОЧНИК Рентгеновское излучение");
        if (row >= 0)
            source.spectrum = builtIn(tables::xray_bounds[row], tables::xray_values[row]);
        else
            log.line("!!! ОШИБКА определения энергии рентг. источника");
        break;
    case BeamSource::file: readSpectrum(source, labFolder / "spectrum.dat", log); break;
    default:
        log.line("!!! ОШИБКА определения типа источника");
        log.line("num_ist_e:", source.num_ist_e);
        throw LabStop(formatted("('Неизвестный тип спектра источника: ',I3)", source.num_ist_e));
    }
    if (row < 0 && source.num_ist_e != BeamSource::file) {
        log.line("num_ist_e,E0:", source.num_ist_e, source.E0);
        throw LabStop(formatted("('Нет встроенного спектра источника с энергией ',F8.3,' МэВ')", source.E0));
    }
    const Distribution &spectrum = source.spectrum;
    source.meanEnergy = spectrum.mean();
    if (source.num_ist_e == BeamSource::xrayTube) source.effectiveEnergy = spectrum.x.back() * 2 / 3;
    logSpectrum(source, log);
}

void logParticle(Log &log, const Particle &p, double cm, const char *unit) {
    log.write(
        "('=========== TИП ЧACTИЦЫ NP=',I2,/,'E [MэB] =',E12.5,/,'ВРЕМЯ (нс) T=',E12.5,/,'НАПРАВЛЕНИЯ: WX=',E12.5,/,"
        "'             WY=',E12.5,/,'             WZ=',E12.5,/,'КООРДИHATЫ(',A,'): X=',E12.5,/,"
        "'                Y=',E12.5,/,'                Z=',E12.5,/,'    NZ=',I5,/,'   NZI=',I5,/,'   NZD=',I5,/,"
        "'     Q=',E10.4,/,'    A1=',E10.4,/,'    A2=',E10.4,/,'    A3=',E10.4,/,'    A4=',E10.4)",
        p.NP, p.E, p.TF, p.WX, p.WY, p.WZ, unit, p.X / cm, p.Y / cm, p.Z / cm, p.NZ, p.NZI, p.NZD, p.Q, p.A1, p.TAG1,
        p.TAG2, p.TAG3);
}
