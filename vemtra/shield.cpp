#include "vemtra/shield.h"
#include "tables/layers_barrier.h"
#include "tables/layers_concrete.h"
#include "tables/layers_iron.h"
#include "tables/layers_lead.h"
#include "tables/layers_tungsten.h"
#include "tables/layers_uranium.h"
#include "tables/layers_water.h"
#include <algorithm>
#include <cmath>
#include <span>

using Row = const double[3]; // E, A, B: d = A lg K + B

static std::span<Row> table(int material) {
    static const std::span<Row> all[materials] = {tables::layers_water,    tables::layers_concrete,
                                                  tables::layers_iron,     tables::layers_lead,
                                                  tables::layers_tungsten, tables::layers_uranium};
    return all[material];
}

static double barrierFactor(int material, double E) {
    if (material > Lead || E < 0.5 || E > 10) return 1;
    const auto &c = tables::layers_barrier[material];
    return c[0] + E * (c[1] + E * (c[2] + E * (c[3] + E * c[4])));
}

EnergyRange tableEnergies(int material) { return {table(material).front()[0], table(material).back()[0]}; }

Shield CalcShield(int material, bool barrier, double E, double K) {
    if (!(K > 0)) return {Shield::NoAttenuation};
    if (K <= 1) return {Shield::NotNeeded};
    const std::span<Row> rows = table(material);
    if (!(E >= rows.front()[0] && E <= rows.back()[0])) return {Shield::EnergyOutside};

    const double lgK = std::log10(barrier ? K * barrierFactor(material, E) : K);
    // The rows hold for K from 10 on. Below it one that begins under 0 would leave next to no shield: there the
    // thickness grows evenly from none.
    const auto thickness = [&](Row &row) { return row[1] * lgK + row[2] * (row[2] < 0 ? std::min(lgK, 1.) : 1); };
    const auto above = std::ranges::lower_bound(rows, E, {}, [](Row &row) { return row[0]; });
    double d = thickness(*above);
    if ((*above)[0] > E) {
        Row &below = *(above - 1);
        d = std::lerp(thickness(below), d, (E - below[0]) / ((*above)[0] - below[0]));
    }
    return {Shield::Thickness, d};
}
