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

/// Positive, finite and strictly ascending.
template <class Values> bool ascending(const Values &values) {
    for (std::size_t i = 0; i < std::size(values); ++i)
        if (!std::isfinite(values[i]) || values[i] <= (i ? values[i - 1] : 0)) return false;
    return true;
}

/// What in the tables cannot come from a calculation; nothing when all is well.
const char *fault(const Constants &c) {
    if (c.KCB < 1 || c.KCB > substanceRoom) return "число веществ не от 1 до 25";
    int slots = 0;
    for (int i = 0; i < c.KCB; ++i) {
        if (c.KPB[i] < 1 || c.KPB[i] > slotRoom || (slots += c.KPB[i]) > slotRoom)
            return "число элементов не от 1 до 100";
        if (c.photonLow.points[i] < 2 || c.photonLow.points[i] > 100) return "число энергий фотонов не от 2 до 100";
        const float *low = c.photonLow.energy[i]; // an absorption edge stands there twice
        if (!(low[0] > 0) || !std::is_sorted(low, low + c.photonLow.points[i])) return "энергии не возрастают";
        if (!(c.RO[i] > 0)) return "плотность вещества не больше 0";
    }
    for (int slot = 0; slot < slots; ++slot)
        if (!(c.element[slot][0] >= 1 && c.element[slot][0] <= 100)) return "атомный номер не от 1 до 100";
    if (!ascending(c.TABE[0]) || !ascending(c.TABP[0]) || !ascending(c.photonMiddle.energy) ||
        !ascending(c.photonHigh.energy))
        return "энергии не возрастают";
    return nullptr;
}

} // namespace

void writeConstants(const Constants &c, const std::filesystem::path &path) {
    OutputFile out(path, OutputFile::Mode::whole);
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
