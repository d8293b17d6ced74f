#include "constants/element_blocks.h"
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include "platform/files/stop.h"
#include <cmath>

ElementBlocks::ElementBlocks(const std::filesystem::path &folder, const BlockTable &wanted, Log &where)
    : table(wanted)
    , log(where) {
    constexpr int mostBlocks = 100, mostPoints = 220;
    RecordReader in(folder / table.file);
    for (int i = 0; i < mostBlocks && !in.atEnd(); ++i) {
        int Z = 0, points = 0;
        in.columns("(I3,1X,I3)", "Z и число точек", Z, points);
        if (points < 2 || points > mostPoints) in.refuse("число точек от 2 до 220", std::to_string(points));
        in.line("название элемента");
        ElementBlock block;
        for (int p = 0; p < points; ++p) {
            double energy = 0, value = 0;
            in.columns("(E10.5,1X,E10.5)", "энергия и сечение", energy, value);
            if (p > 0 && energy <= block.energy.back()) in.refuse("возрастающие энергии");
            block.energy.push_back(energy), block.value.push_back(value);
        }
        blocks.emplace(Z, std::move(block)); // the first block of an element counts
    }
}

const ElementBlock &ElementBlocks::block(int Z) const {
    auto stop = [&](const char *const(&told)[2], const std::string &what) {
        for (auto line : told) log.line(line);
        throw LabStop(std::string(table.file) + ": " + what + ", Z = " + std::to_string(Z));
    };
    auto found = blocks.find(Z);
    if (found == blocks.end()) stop(table.missing, "нет элемента");
    auto &energy = found->second.energy;
    if (std::abs(energy.front() - table.lowest) > 1e-6 || std::abs(energy.back() - table.highest) > 1e-6)
        stop(table.wrongEnergies, "не те первая и последняя энергии");
    return found->second;
}
