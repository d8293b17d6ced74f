#include "labs/phantom/results/layer_files.h"
#include "labs/phantom/source/norm_notes.h"
#include "platform/files/stop.h"
#include <string>

namespace {

const std::string line(80, '-');

/// Bounds and middles of cells along one axis of the phantom, mm; beyond the last one zeros.
struct Axis {
    int n;
    double low, width; // cm
    double bound(int i) const { return i <= n ? 10 * (low + i * width) : 0; }
    double middle(int i) const { return i < n ? 10 * (low + (i + 0.5) * width) : 0; }
    int centre() const { return (n - 1) / 2; } // the cell
};

/// Which particles fell on which layer, and how many; the measures of the detector.
void writeHead(Log &file, const PhantomTask &task, const PhantomScores &scores, std::int64_t NIST) {
    constexpr const char *kinds[] = {"              для ФОТОНОВ", "              для ЭЛЕКТРОНОВ",
                                     "              для ПОЗИТРОНОВ", "              для ПРОТОНОВ",
                                     "              для ЭЛЕКТРОНОВ+ПОЗИТРОНОВ"};
    const LayerParticles &layer = task.layer;
    const MainDetector &d = task.detector;
    file.line("X,Y распределение частиц, падающих на n-й слой основного детектора(ОД)");
    file.line(kinds[layer.NP_XYEPART]);
    file.line(line);
    file.line("№ слоя =", layer.NZ_XYEPART);
    file.line("Число слоев ОД =", d.NLAY_Z);
    if (layer.NZ_XYEPART >= 2)
        file.line("Расстояние слоя от поверхности ОД (мм) =", float((layer.NZ_XYEPART - 1) * d.DZ_DET() * 10));
    file.line(line);
    writeNorm(file, *task.source, NormNote::layer);
    double C = 0;
    for (std::size_t i = 0; i < scores.layerCells.size(); ++i) C += scores.layerCells.sum(i);
    file.line(" Число частиц, упавших на слой ОД =", std::int64_t(C));
    file.line(" Число историй =", NIST);
    file.line(" Доля частиц, упавших на слой ОД =", float(C / double(std::max<std::int64_t>(NIST, 1))));
    file.line(line);
    file.line("Размеры ОД по X, Y от оси симметрии Z (мм):");
    file.line(" по X =", float(10 * d.X_DET));
    file.line(" по Y =", float(10 * d.Y_DET));
    file.line(" ось X от ", float(10 * d.X0_DET), " до", float(10 * (d.X0_DET + 2 * d.X_DET)));
    file.line(" ось Y от ", float(10 * d.Y0_DET), " до", float(10 * (d.Y0_DET + 2 * d.Y_DET)));
    file.line(line);
    file.line(" Число интервалов(слоев) детектора по X =", d.NX_DET);
    file.line(" Ширина слоя детектора по X (мм) =", float(10 * d.DX_DET()));
    file.line(" Число интервалов(слоев) детектора по Y =", d.NY_DET);
    file.line(" Ширина слоя детектора по Y (мм) =", float(10 * d.DY_DET()));
    file.line(line);
}

void writeDensity(Log &file, const Axis &X, const Axis &Y, auto density) {
    const int rows = std::max(X.n, Y.n) + 1;
    file.line(" Значения границ слоев ОД по X и Y (мм):");
    file.line(" Значения центров слоев ОД  <X> и <Y> (мм):");
    file.line("     X          <X>          Y          <Y>");
    for (int i = 0; i < rows; ++i) file.write("(1P,4E12.4)", X.bound(i), X.middle(i), Y.bound(i), Y.middle(i));
    file.line(line);
    file.line(" Плотность распределения частиц, падающих на слой ОД");
    file.line("            гистограмма по X и Y");
    file.line("        f(x,y) (частиц/(см^2*историю))");
    file.line("X  Y->");
    file.line("\x19");
    file.line(line);
    for (int i = 0; i < X.n; ++i) {
        std::string row;
        for (int j = 0; j < Y.n; ++j) row += formatted("(1P,E10.3)", density(i, j));
        file.write("(A)", row);
    }
    file.line(line);
    if (X.n <= 10 || Y.n <= 10) return;
    file.line(" f(x,y) для центральных слоев по X и Y (гистограммы)");
    file.line("     X        f(x,Ny/2)       Y       f(Nx/2,y)");
    for (int i = 0; i < rows; ++i)
        file.write("(1P,4E12.4)", X.bound(i), i < X.n ? density(i, Y.centre()) : 0, Y.bound(i),
                   i < Y.n ? density(X.centre(), i) : 0);
    file.line(line);
}

/// The corners of each cell, with its density: millions of lines, of which each number is made into text only once.
void writeSurface(Log &file, const Axis &X, const Axis &Y, auto density) {
    const Log::Together rows(file);
    auto text = [](double value) { return formatted("(1P,E12.3)", value); };
    auto bounds = [&](const Axis &axis) {
        std::vector<std::string> texts;
        for (int i = 0; i <= axis.n; ++i) texts.push_back(text(axis.bound(i)));
        return texts;
    };
    file.write("(A)", R"-("X(mm)","Y(mm)","f(x,y)[1/cm^2]")-");
    const std::vector<std::string> x = bounds(X), y = bounds(Y);
    for (std::size_t i = 0; i + 1 < x.size(); ++i)
        for (std::size_t j = 0; j + 1 < y.size(); ++j) {
            const std::string value = text(density(int(i), int(j)));
            for (auto [a, b] : {std::pair{0, 0}, {0, 1}, {1, 1}, {1, 0}})
                file.write("(A)", x[i + std::size_t(a)] + y[j + std::size_t(b)] + value);
        }
}

} // namespace

LayerFiles::LayerFiles(const std::filesystem::path &results) {
    auto named = [&](std::size_t n, const char *ending) { // in place of its last letters
        std::string name = results.filename().string();
        name.resize(name.size() > n ? name.size() - n : name.size());
        return results.parent_path() / (name + ending);
    };
    table = named(2, "xy"), surface = named(3, "dat");
}

std::string PHAN_NDPXY1OD(const PhantomTask &task, const PhantomScores &scores, const std::filesystem::path &results,
                          std::int64_t NIST) {
    const MainDetector &d = task.detector;
    const Axis X{d.NX_DET, d.X0_DET, d.DX_DET()}, Y{d.NY_DET, d.Y0_DET, d.DY_DET()};
    const double per = 1 / (d.DX_DET() * d.DY_DET() * double(std::max<std::int64_t>(NIST, 1)));
    auto density = [&](int i, int j) {
        return scores.layerCells.sum(std::size_t(i) + std::size_t(X.n) * std::size_t(j)) * per;
    };

    const LayerFiles files(results);
    const char *trouble = "PHAN_NDPXY1OD) ОШИБКА открытия nam_xy1zod:";
    try {
        Log file;
        file.replace(files.table);
        writeHead(file, task, scores, NIST);
        writeDensity(file, X, Y, density);
        file.close();
        trouble = "PHAN_NDPXY1OD) ОШИБКА открытия nam_xy_sur:";
        file.replace(files.surface);
        writeSurface(file, X, Y, density);
        file.close();
    } catch (const LabStop &stop) { return std::string(trouble) + " " + stop.what(); }
    return {};
}
