#include "constants/elements.h"
#include "tables/element_shells.h"
#include "tables/element_weights.h"
#include <array>

namespace {

// Spelt as the labs and their files have always spelt them.
constexpr const char *names[100] = {
    "Hydrogen",  "Helium",      "Lithium",     "Beryllium", "Boron",      "Carbon",    "Nitrogen",   "Oxygen",
    "Fluorine",  "Neon",        "Sodium",      "Magnesium", "Aluminum",   "Silicon",   "Phosphorus", "Sulfur",
    "Chlorine",  "Argon",       "Potassium",   "Calcium",   "Scandium",   "Titanum",   "Vanadium",   "Chromium",
    "Manganese", "Iron",        "Cobalt",      "Nickel",    "Copper",     "Zine",      "Gallium",    "Germanium",
    "Arsenic",   "Selenium",    "Bromine",     "Krypton",   "Rubidium",   "Strontium", "Yttrium",    "Zirconium",
    "Niobium",   "Molybdenum",  "Technetium",  "Ruthenium", "Rhodium",    "Palladium", "Silver",     "Cadmium",
    "Indium",    "Tin",         "Antimony",    "Tellurium", "Iodine",     "Xenon",     "Cesium",     "Barium",
    "Lanthanum", "Cerium",      "Praseodym",   "Neodym",    "Promethium", "Samarium",  "Europium",   "Gadolinium",
    "Terbium",   "Dysprosium",  "Holmium",     "Erbium",    "Thulium",    "Ytterbium", "Lutetium",   "Hafnium",
    "Tantalum",  "Tungsten",    "Rhenium",     "Osmium",    "Iridium",    "Platinum",  "Gold",       "Mercury",
    "Thallium",  "Lead",        "Bismuth",     "Polonium",  "Astatine",   "Radon",     "Francium",   "Radium",
    "Actinium",  "Thorium",     "Protactiniu", "Uranium",   "Neptunium",  "Plutonium", "Americium",  "Curium",
    "Bercelium", "Californium", "Einsteinium", "Fermium",
};

constexpr auto elements = [] {
    std::array<ElementData, 100> all{};
    for (int i = 0; i < 100; ++i) all[i] = {names[i], tables::element_weights[i][1], tables::element_weights[i][2]};
    return all;
}();

constexpr auto shells = [] {
    std::array<ElementShells, 90> all{};
    for (int i = 0; i < 90; ++i) {
        auto &row = tables::element_shells[i];
        auto MeV = [&](int column) { return row[column] * 0.001; };
        all[i] = {MeV(1),  MeV(2), MeV(3), MeV(4), MeV(5),  MeV(6),  MeV(13),
                  MeV(14), MeV(7), row[8], row[9], row[10], row[11], row[12]};
    }
    return all;
}();

} // namespace

const ElementData &elementData(int Z) { return elements.at(Z - 1); }

const ElementShells &elementShells(int Z) { return shells.at(Z - firstShellZ); }
