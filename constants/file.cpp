#include "constants/file.h"
#include "platform/files/output.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <fstream>

static_assert(std::endian::native == std::endian::little, "the file's numbers are little-endian");

namespace {

/// The numbers of a table of any shape, in a row.
template <class Number> auto numbers(const auto &table) {
    return std::span(reinterpret_cast<const Number *>(&table), sizeof table / sizeof(Number));
}

template <class Number> bool finite(const auto &...tables) {
    return (std::ranges::all_of(numbers<Number>(tables), [](Number x) { return std::isfinite(x); }) && ...);
}

/// From 0 up, and rising from point to point; where `level` is true, a value may stand twice.
bool rises(const auto &values, bool level = false) {
    auto all = std::span(values);
    for (std::size_t i = 1; i < all.size(); ++i)
        if (!(level ? all[i] >= all[i - 1] : all[i] > all[i - 1])) return false;
    return all[0] >= 0;
}

bool cosines(const auto &table) {
    return std::ranges::all_of(numbers<double>(table), [](double x) { return x >= -1 && x <= 1; });
}

/// What in the tables of one substance would lead the transport astray.
const char *fault(const Constants &c, int nb) {
    using enum ElectronQuantity;
    if (!(c.RO[nb] > 0)) return "плотность вещества должна быть больше 0";
    if (!(c.mixture[0][nb] > 0 && c.mixture[0][nb] <= 1)) return "среднее Z/A должно быть от 0 до 1";
    if (!(c.mixture[1][nb] >= 1 && c.mixture[1][nb] < 101)) return "средний атомный номер должен быть от 1 до 100";
    for (const ShellIndex *shell : {&c.kShell, &c.lShell})
        if (shell->first[nb] != c.slots(nb).first + 1) return "неверный номер элемента в таблицах оболочек";
    const auto &photons = c.photonLow;
    if (photons.points[nb] < 2 || photons.points[nb] > 100) return "число энергий фотонов должно быть от 2 до 100";
    std::span energies(photons.energy[nb], std::size_t(photons.points[nb]));
    if (!(energies[0] > 0 && rises(energies, true) && energies.back() <= c.photonMiddle.energy[0]))
        return "энергии фотонов не возрастают"; // an edge stands twice
    for (auto q : {rangeElectron, rangePositron, totalRangeElectron, totalRangePositron})
        if (!rises(c.electron(q, nb))) return "пробеги электронов не возрастают";
    for (auto q : {ProtonQuantity::range, ProtonQuantity::totalRange})
        if (!rises(c.proton(q, nb))) return "пробеги протонов не возрастают";
    for (auto q : {opticalWayElectron, opticalWayPositron, transportElectron, transportPositron})
        if (!rises(c.electron(q, nb), true)) return "накопленные величины электронов убывают";
    if (!rises(c.proton(ProtonQuantity::opticalWay, nb), true)) return "накопленные величины протонов убывают";
    for (auto q : {stepElectron, stepPositron}) // shares of the range
        if (!std::ranges::all_of(c.electron(q, nb), [](double x) { return x > 1e-4 && x <= 1; }))
            return "неверная длина шагов электронов";
    for (auto q : {collisionsElectron, collisionsPositron})
        if (!std::ranges::all_of(c.electron(q, nb), [](double x) { return x > 0; }))
            return "число столкновений должно быть больше 0";
    for (int j = 1; j < angularEnergies; ++j)
        if (!(c.Eo[0][nb] > 0 && c.Eo[j][nb] > c.Eo[j - 1][nb])) return "энергии угловых таблиц не возрастают";
    return nullptr;
}

/// What in the tables cannot come from a calculation; nothing when all is well.
const char *fault(const Constants &c) {
    if (c.KCB < 1 || c.KCB > substanceRoom) return "число веществ должно быть от 1 до 25";
    int slots = 0;
    for (int i = 0; i < c.KCB; ++i)
        if (c.KPB[i] < 1 || c.KPB[i] > slotRoom || (slots += c.KPB[i]) > slotRoom)
            return "число элементов должно быть от 1 до 100";
    for (int slot = 0; slot < slots; ++slot) {
        auto [Z, A, share] = c.element[slot];
        if (!(Z >= 1 && Z < 101)) return "атомный номер должен быть от 1 до 100";
        if (!(A > 0 && share > 0)) return "атомная масса и доля элемента должны быть больше 0";
    }
    const auto &low = c.photonLow;
    if (!finite<double>(c.element, c.mixture, c.RO, c.EB, c.EBR, c.EMIGS, c.EMAGS, c.TABE, c.TABP, c.kShellElectron,
                        c.lShellElectron, c.kShellProton, c.lShellProton, c.Eo, c.probability, c.angularElectron,
                        c.angularPositron) ||
        !finite<float>(c.kShell.range, c.lShell.range, low.energy, low.photo, low.compton, low.coherent, low.absorption,
                       low.total, low.totalCoherent, c.photonMiddle, c.photonHigh))
        return "в таблицах не числа";
    auto negative = [](float x) { return x < 0; };
    if (std::ranges::any_of(numbers<float>(c.photonMiddle), negative) ||
        std::ranges::any_of(numbers<float>(c.photonHigh), negative))
        return "сечения фотонов не могут быть меньше 0";
    if (!(c.EB > 0 && c.EBR > 0)) return "пороги EB и EBR должны быть больше 0";
    for (auto energies : {std::span<const double>(c.TABE[0]), std::span<const double>(c.TABP[0])})
        if (!(energies[0] > 0 && rises(energies))) return "энергии не возрастают";
    if (!(c.photonMiddle.energy[0] > 0 && rises(c.photonMiddle.energy) && rises(c.photonHigh.energy) &&
          c.photonMiddle.energy[22] <= c.photonHigh.energy[0]))
        return "энергии фотонов не возрастают";
    if (!rises(c.probability, true) || !cosines(c.angularElectron) || !cosines(c.angularPositron))
        return "неверные угловые таблицы";
    for (int i = 0; i < c.KCB; ++i)
        if (auto why = fault(c, i)) return why;
    return nullptr;
}

} // namespace

void writeConstants(const Constants &c, const std::filesystem::path &path) {
    OutputFile out(path, OutputFile::Mode::beside);
    inFileOrder(c, true, [&](std::span<const std::byte> bytes) { out.write(bytes); });
    out.close();
}

void readConstants(const std::filesystem::path &path, Constants &c) {
    auto refuse = [&](const std::string &why) { throw LabStop("Файл констант " + path.string() + ": " + why); };
    std::error_code none;
    auto file = onDisk(path);
    auto size = std::filesystem::file_size(file, none);
    std::ifstream in(file, std::ios::binary);
    if (!in || none) refuse("не открывается");
    if (size != constantsFileBytes)
        refuse("длина " + std::to_string(size) + " байт вместо " + std::to_string(constantsFileBytes));
    inFileOrder(c, false, [&](std::span<std::byte> bytes) {
        in.read(reinterpret_cast<char *>(bytes.data()), std::streamsize(bytes.size()));
    });
    if (!in) refuse("не читается");
    if (auto why = fault(c)) refuse(why);
}
