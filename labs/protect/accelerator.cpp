#include "labs/protect/accelerator.h"
#include "labs/protect/beams.h"
#include "platform/files/log.h"
#include "platform/files/paths.h"
#include "platform/files/reader.h"
#include "shell/numerics/interpolation.h"
#include <cmath>

template <std::size_t N>
static void readAscending(RecordReader &file, const char *what, std::array<double, N> &values, double least) {
    file.read(what, values);
    bool good = values[0] >= least && std::isfinite(values[N - 1]);
    for (std::size_t i = 1; i < N; ++i) good = good && values[i] > values[i - 1];
    if (!good) file.refuse(std::string(what) + " по возрастанию");
}

static void readPositive(RecordReader &file, const char *what, std::span<double> values) {
    file.read(what, values);
    for (double value : values)
        if (!(value > 0 && std::isfinite(value))) file.refuse(std::string(what) + ", все больше 0");
}

StandardAccelerator::StandardAccelerator(const std::filesystem::path &folder, Log &log) {
    std::filesystem::path name = onDisk(folder / "cbr1p0st.dat");
    log.line("nfile= ", name.string());
    RecordReader file(name);
    readAscending(file, "26 энергий электронов (МэВ)", EO_TAB, 1e-3);
    if (EO_TAB.front() > 0.5 || EO_TAB.back() < 50) file.refuse("энергии от 0.5 до 50 МэВ");
    log.line("    Eo (МэВ):", EO_TAB);
    readPositive(file, "26 толщин мишени (см)", DOPT_TAB);
    log.line("   Dопт W(см): ", DOPT_TAB);
    readAscending(file, "8 углов вперед (град)", U_B, 0);
    log.line("U_B (град): ", U_B);
    for (auto &row : P_B) readPositive(file, "8 значений радиационного выхода", row);
    readAscending(file, "8 углов назад (180 минус угол, град)", U_N, 0);
    log.line("U_N (град): ", U_N);
    for (auto &row : P_N) readPositive(file, "8 значений радиационного выхода", row);
}

double StandardAccelerator::DOPT(double Eo) const { return LINTX(Eo, EO_TAB, DOPT_TAB).value(); }

template <class At> double StandardAccelerator::between(double Eo, At at) const {
    std::size_t i = INDECS(Eo, EO_TAB).value();
    double low = at(i), high = at(i + 1), f = std::log(Eo / EO_TAB[i]) / std::log(EO_TAB[i + 1] / EO_TAB[i]);
    return low > 0 && high > 0 ? low * std::pow(high / low, f) : 0;
}

double StandardAccelerator::output(double Eo, BeamSide direction, std::size_t angle) const {
    return between(Eo, [&](std::size_t i) { return (direction == forward ? P_B : P_N)[i][angle]; });
}

Nomogram StandardAccelerator::nomogram(const std::filesystem::path &folder, int NB, double Eo, BeamSide direction,
                                       std::size_t angle, const NomogramRules &rules) const {
    RecordReader file(onDisk(folder / (std::string("c_br1_") + shieldMaterials[std::size_t(NB) - 1].txt1 + ".dat")));
    std::array<double, points> X_NOM;
    readAscending(file, "70 толщин защиты (мм)", X_NOM, 0);
    if (X_NOM[0] != 0) file.refuse("первая толщина 0");

    std::array<std::array<double, points>, energies> K{}; // at this angle
    for (std::size_t i = 0; i < energies; ++i) {
        file.line("заголовок");
        for (BeamSide part : {forward, backward}) {
            file.line("заголовок");
            std::array<double, angles> row, before{};
            for (std::size_t l = 0; l < points; ++l, before = row) {
                file.read("8 значений K", row);
                for (std::size_t j = 0; j < angles; ++j) // from a K of 0 on the table has ended
                    if (!std::isfinite(row[j]) || (row[j] > 0 ? l && row[j] <= before[j] : !l))
                        file.refuse("K, растущие с толщиной");
                if (part == direction) K[i][l] = row[angle];
            }
        }
    }
    std::vector<double> values;
    for (std::size_t l = 0; l < points; ++l) values.push_back(between(Eo, [&](std::size_t i) { return K[i][l]; }));
    return Nomogram(rules, {X_NOM.begin(), X_NOM.end()}, values);
}
