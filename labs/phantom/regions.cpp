/*
 * Turns areas given in millimetres into sets of cells of the main detector. Regions::read takes
 * the plane and then one region after another; a circle and a polygon both end up as the same
 * closed outline of points in XZ and YB, so the later steps need not know which it was.
 * Regions::settle lays that outline over the cell grid and stores a range of layers together with
 * runs of neighbouring rows, numbered from 1. It needs a complete outline, so the points are read
 * and checked before it is called.
 */
#include "labs/phantom/regions.h"
#include "constants/units.h"
#include <cmath>
#include <numbers>

namespace {

/// Whether a point lies inside a polygon, not on its border.
bool holds(const Region &region, double x, double y, double near) {
    // Even-odd rule: a ray from the point towards larger x changes the answer at each side it
    // crosses, so concave outlines work too.
    bool inside = false;
    std::size_t n = region.XZ.size();
    // j trails i by one and starts at the last point, which closes the outline without repeating
    // its first point.
    for (std::size_t i = 0, j = n - 1; i < n; j = i++) {
        double x0 = region.XZ[j], y0 = region.YB[j], dx = region.XZ[i] - x0, dy = region.YB[i] - y0;
        // The nearest spot of the side, as a fraction of its length from 0 to 1; two equal points
        // in a row give length 0 and are measured as a single point.
        double length = dx * dx + dy * dy,
               at = length > 0 ? std::clamp(((x - x0) * dx + (y - y0) * dy) / length, 0., 1.) : 0;
        if (std::hypot(x - x0 - at * dx, y - y0 - at * dy) < near) return false;
        // A horizontal side gives the same answer in both comparisons and drops out here, which
        // also keeps dy from being 0 in the division.
        if ((y0 > y) != (y0 + dy > y) && x < x0 + dx * (y - y0) / dy) inside = !inside;
    }
    return inside;
}

/// A list of coordinates: what is negative at its end only fills it up.
std::vector<double> coordinates(CheckedRecords &in, const char *expected) {
    // Trailing negatives are cut off below, so 0, 10, 10, -1, -1 leaves three points; a 0 at the
    // end stays, being a valid coordinate. A negative value between valid ones reaches the check.
    std::vector<double> list(Region::NT_MAX, -1);
    in.in.read(expected, list);
    while (!list.empty() && list.back() < 0) list.pop_back();
    for (double x : list) in.check(x >= 0, "Отрицательная координата среди точек границы области");
    return list;
}

// The circle becomes nt points at equal angles, a polygon inscribed in it: centre 50, Y 50, R 10
// and nt 4 give (60,50), (50,60), (40,50), (50,40). YX only selects the axis name in the log.
void readCircle(CheckedRecords &in, Region &region, bool YX) {
    int nt = 0;
    in.read("круг: координаты центра, радиус (мм) и число точек", region.centre, region.Y, region.R, nt);
    in.log.line(" Радиус(мм)=", region.R);
    in.log.line(" Yo(мм)=", region.Y, YX ? " Xo(мм)=" : " Zo(мм)=", region.centre);
    if (nt > Region::NT_MAX) {
        in.log.line("!!!!!!!!!!!!!!!!!!!!!!!!!!");
        in.require(false, "*** ОШИБКА! Число точек области > MAX" + freeLine(" nt=", nt, " NT_MAX=", Region::NT_MAX));
    }
    in.check(region.R > 0 && nt >= 3, "Круг области: радиус должен быть больше 0, точек не меньше 3");
    for (int i = 0; i < nt; ++i) {
        double angle = 2 * std::numbers::pi * i / nt;
        region.XZ.push_back(region.centre + region.R * std::cos(angle));
        region.YB.push_back(region.Y + region.R * std::sin(angle));
    }
    in.log.line(" Координаты подготовлены. Число точек =", nt);
}

void readPolygon(CheckedRecords &in, Region &region) {
    region.XZ = coordinates(in, "координаты X/Z границы области (мм)");
    in.log.line(" Число точек границы области =", region.XZ.size());
    in.log.line(" Значения X/Z границы области(мм):");
    in.log.line(region.XZ);
    region.YB = coordinates(in, "координаты Y границы области (мм)");
    // Compared after the fillers are gone, because points are paired by index from here on.
    if (region.XZ.size() != region.YB.size()) {
        in.log.line("!!!!!!!!!!!!!!!!!!!!!!!!!!");
        in.require(false, "* ОШИБКА! Число точек границы области по X/Z и Y не совпадают" +
                              freeLine(" nt,j:", region.XZ.size(), region.YB.size()));
    }
    in.check(region.XZ.size() >= 3, "Граница области: нужно не меньше 3 точек");
    in.log.line(" Значения Y границы области(мм):");
    in.log.line(region.YB);
}

} // namespace

// Cells in one layer; Y1 and Y2 both belong to the run, so 3 to 5 counts as three.
int Region::cells() const {
    int n = 0;
    for (const Run &run : runs) n += run.Y2 - run.Y1 + 1;
    return n;
}

bool Regions::settle(Region &region, const MainDetector &detector) const {
    const bool alongZ = plane == YX;
    // In cells: columns across the figure, cells in Y, layers behind one another.
    const double width = (alongZ ? detector.DX_DET() : detector.DZ_DET()) / mm, height = detector.DY_DET() / mm;
    const double depth = (alongZ ? detector.DZ_DET() : detector.DX_DET()) / mm;
    const int columns = alongZ ? detector.NX_DET : detector.NLAY_Z, rows = detector.NY_DET;
    const int most = alongZ ? detector.NLAY_Z : detector.NX_DET;

    // Bounds are rounded to whole layers, with at least one kept: at depth 5, 10 to 20 gives
    // layers 3 and 4, and 10 to 10 gives layer 3.
    int first = int(std::lround(region.start / depth)) + 1;
    int last = first + std::max(int(std::lround((region.end - region.start) / depth)), 1) - 1;
    // Clipped to the detector; a region wholly before or behind it comes out with fewer than one
    // layer and is refused below.
    region.first = std::max(first, 1), region.layers = std::min(last, most) - region.first + 1;

    region.runs.clear();
    auto [left, right] = std::minmax_element(region.XZ.begin(), region.XZ.end());
    auto [low, high] = std::minmax_element(region.YB.begin(), region.YB.end());
    // An outline that merely touches the edge of the detector counts as outside. It must have
    // points, since the extremes are dereferenced.
    if (region.layers < 1 || *left >= columns * width || *low >= rows * height || *right <= 0 || *high <= 0)
        return false;
    auto index = [](double x, double size, int n) { return std::clamp(int(x / size), 0, n - 1); };
    const double near = 1e-6 * std::min(width, height);
    for (int i = index(*left, width, columns); i <= index(*right, width, columns); ++i) {
        for (int j = index(*low, height, rows); j <= index(*high, height, rows); ++j) {
            bool inside = false;
            // One of five points inside is enough to take the cell. Corners on the border do not
            // count, so with cells of 1 mm a square from 2 to 4 takes two cells each way, not
            // four.
            for (auto [x, y] : {std::pair{0.5, 0.5}, {0., 0.}, {1., 0.}, {0., 1.}, {1., 1.}})
                inside = inside || holds(region, (i + x) * width, (j + y) * height, near);
            if (!inside) continue;
            // j counts from 0 and Y2 from 1, so Y2 == j means the cell just below was taken. A gap
            // in a concave figure starts another run in the same column.
            if (!region.runs.empty() && region.runs.back().index == i + 1 && region.runs.back().Y2 == j)
                ++region.runs.back().Y2;
            else
                region.runs.push_back({i + 1, j + 1, j + 1});
        }
    }
    // The cell under the middle of the outline's bounds stands in, so a settled region has at
    // least one cell.
    if (region.runs.empty()) { // smaller than a cell
        int i = index((*left + *right) / 2, width, columns), j = index((*low + *high) / 2, height, rows);
        region.runs = {{i + 1, j + 1, j + 1}};
    }
    return true;
}

void Regions::read(CheckedRecords &in, const MainDetector &detector) {
    Log &log = in.log;
    const std::string rule(23, '='), alarm(26, '!');
    log.line("PHANTOM_AREA) Данные для областей в детекторе");
    // Leaves before any record of the block is read.
    if (!detector) {
        log.line("  ОСНОВНОГО ДЕТЕКТОРА НЕТ!");
        log.line(rule);
        return;
    }
    int NAREA_DET = in.value<int>("число областей в детекторе");
    if (NAREA_DET < 1) {
        log.line("  ОБЛАСТЕЙ В ОСНОВНОМ ДЕТЕКТОРЕ НЕТ!");
        log.line(rule);
        return;
    }
    if (NAREA_DET > NAREA_MAX) {
        log.line(alarm);
        in.require(false,
                   "*** ОШИБКА! Число областей > MAX" + freeLine(" NAREA_DET=", NAREA_DET, " NAREA_MAX=", NAREA_MAX));
    }
    log.line(" ЧИСЛО ЗАДАННЫХ ОБЛАСТЕЙ =", NAREA_DET);
    plane = in.value<int>("плоскость областей (1 - YX, 2 - YZ)");
    in.check(plane == YX || plane == YZ, "Плоскость областей: 1 - YX, 2 - YZ");
    log.line(plane == YX ? " ОБЛАСТИ ЗАДАНЫ В пл. YX" : " ОБЛАСТИ ЗАДАНЫ В пл. YZ");
    const std::string axis = plane == YX ? "Z" : "X";
    for (int j = 1; j <= NAREA_DET; ++j) {
        Region region;
        log.line("*** ОБЛАСТЬ:", j);
        in.read("начало и конец области (мм), ее тип", region.start, region.end, region.NTYPE2_AREA);
        log.line(plane == YX ? " Находится в пл. YX" : " Находится в пл. YZ");
        log.line(" Начало и конец области вдоль оси " + axis + ":");
        log.line(" " + axis + "1(мм)=", region.start);
        log.line(" " + axis + "2(мм)=", region.end);
        in.check(region.end >= region.start, "Конец области лежит перед ее началом");
        in.check(region.NTYPE2_AREA == 1 || region.NTYPE2_AREA == 2, "Тип области: 1 - круг, 2 - полигон");
        log.line(" NTYPE2_AREA=", region.NTYPE2_AREA);
        log.line(region.NTYPE2_AREA == 1 ? " ТИП ОБЛАСТИ: КРУГ" : " ТИП ОБЛАСТИ: ПОЛИГОН");
        region.NTYPE2_AREA == 1 ? readCircle(in, region, plane == YX) : readPolygon(in, region);
        in.check(settle(region, detector), "Область лежит вне детектора");
        log.line(" Число слоев области по " + axis + " =", region.layers);
        log.line(" Номер первого слоя области по " + axis + " =", region.first);
        log.line("-----------------");
        list.push_back(std::move(region));
    }
    log.line(rule);
}
