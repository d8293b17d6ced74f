#include "labs/phantom/zones/regions.h"
#include "constants/units.h"
#include "platform/files/stop.h"
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

using Point = Region::Point;
using Polygon = std::vector<Point>;

/// The figure of a region. A circle has points enough, and just its area.
Polygon figureOf(const Region &region) {
    Polygon figure;
    if (region.NTYPE2_AREA == 1) {
        constexpr int n = 360;
        constexpr double step = 2 * std::numbers::pi / n;
        const double R = region.R * std::sqrt(step / std::sin(step));
        for (int i = 0; i < n; ++i)
            figure.push_back({region.centre + R * std::cos(i * step), region.Y + R * std::sin(i * step)});
    } else {
        for (std::size_t i = 0; i < region.XZ.size(); ++i) figure.push_back({region.XZ[i], region.YB[i]});
    }
    return figure;
}

/// What of a polygon lies between two bounds of one coordinate.
Polygon cut(Polygon figure, double Point::*axis, double from, double to) {
    for (auto [bound, sign] : {std::pair{from, 1}, {to, -1}}) {
        Polygon rest;
        for (std::size_t i = 0; i < figure.size(); ++i) {
            const Point &a = figure[i], &b = figure[(i + 1) % figure.size()];
            const double inA = sign * (a.*axis - bound), inB = sign * (b.*axis - bound);
            if (inA >= 0) rest.push_back(a);
            if (inA * inB >= 0) continue;
            const double at = inA / (inA - inB);
            rest.push_back({a.x + at * (b.x - a.x), a.y + at * (b.y - a.y)});
        }
        figure = std::move(rest);
    }
    return figure;
}

double areaOf(const Polygon &figure) {
    double twice = 0;
    for (std::size_t i = 0; i < figure.size(); ++i) {
        const Point &a = figure[i], &b = figure[(i + 1) % figure.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return std::abs(twice) / 2;
}

/// A list of coordinates: what is negative at its end only fills it up.
std::vector<double> coordinates(CheckedRecords &in, const char *expected) {
    std::vector<double> list(Region::NT_MAX, -1);
    in.in.read(expected, list);
    while (!list.empty() && list.back() < 0) list.pop_back();
    for (double x : list) in.check(x >= 0, "Отрицательная координата среди точек границы области");
    return list;
}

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

/// `line` becomes that on which the second list begins.
void readLists(CheckedRecords &in, Region &region, int &line) {
    region.XZ = coordinates(in, "X (или Z) точек границы области (мм)");
    in.log.line(" Число точек границы области =", region.XZ.size());
    in.log.line(" Значения X/Z границы области(мм):");
    in.log.line(region.XZ);
    line = in.in.lineRead() + 1;
    region.YB = coordinates(in, "Y точек границы области (мм)");
    if (region.XZ.size() != region.YB.size()) {
        in.log.line("!!!!!!!!!!!!!!!!!!!!!!!!!!");
        in.require(false, "* ОШИБКА! Число точек границы области по X/Z и Y не совпадают" +
                              freeLine(" nt,j:", region.XZ.size(), region.YB.size()));
    }
    in.check(region.XZ.size() >= 3, "Граница области: нужно не меньше 3 точек");
    in.log.line(" Значения Y границы области(мм):");
    in.log.line(region.YB);
}

void readPolygon(CheckedRecords &in, Region &region) {
    const int first = in.in.lineRead() + 1;
    int line = first;
    try {
        readLists(in, region, line);
    } catch (const LabStop &) {             // a list without "/" has taken what stands behind it
        const bool open = line > first + 1; // the first one
        in.checkAt(open ? first : line, !open && in.in.lineRead() == line,
                   "Список точек границы области не кончается на своей строке: в его конце нужен знак /");
        throw;
    }
}

} // namespace

std::vector<Point> Region::inside(double width, double height) const {
    return cut(cut(figureOf(*this), &Point::x, 0, width), &Point::y, 0, height);
}

double Region::area() const {
    double all = 0;
    for (const Cell &cell : cells) all += cell.share;
    return all;
}
double Region::volume() const { return area() * std::accumulate(depth.begin(), depth.end(), 0.); }

bool Regions::settle(Region &region, const MainDetector &detector) const {
    const bool alongZ = plane == YX;
    // In cells: columns across the figure, cells in Y, layers behind one another.
    const double width = (alongZ ? detector.DX_DET() : detector.DZ_DET()) / mm, height = detector.DY_DET() / mm;
    const double thickness = (alongZ ? detector.DZ_DET() : detector.DX_DET()) / mm;
    const int columns = alongZ ? detector.NX_DET : detector.NLAY_Z, rows = detector.NY_DET;
    const int most = alongZ ? detector.NLAY_Z : detector.NX_DET;

    constexpr double near = 1e-6; // of a layer or cell: rounding decides nothing
    const double from = region.start / thickness, to = region.end / thickness;
    const int begin = std::max(int(from + near), 0),
              end = std::min(std::max(int(std::ceil(to - near)), begin + 1), most);
    region.first = begin + 1, region.layers = std::max(end - begin, 0), region.depth.clear();
    for (int i = begin; i < end; ++i) // without a thickness of its own the region takes its whole layer
        region.depth.push_back(to - from < near ? 1 : std::min(to, i + 1.) - std::max(from, double(i)));

    region.cells.clear();
    const Polygon figure = figureOf(region);
    auto first = [](double least, double size) { return std::max(int(least / size), 0); };
    auto behind = [](double most, double size, int n) { return std::min(int(std::ceil(most / size)), n); };
    const auto [left, right] = std::ranges::minmax(figure, {}, &Point::x);
    const auto [low, high] = std::ranges::minmax(figure, {}, &Point::y);
    for (int i = first(left.x, width); region.layers > 0 && i < behind(right.x, width, columns); ++i) {
        const Polygon column = cut(figure, &Point::x, i * width, (i + 1) * width);
        for (int j = first(low.y, height); j < behind(high.y, height, rows); ++j) {
            const double share = areaOf(cut(column, &Point::y, j * height, (j + 1) * height)) / (width * height);
            if (share > 1e-9) region.cells.push_back({i + 1, j + 1, std::min(share, 1.)});
        }
    }
    return !region.cells.empty();
}

void Regions::read(CheckedRecords &in, const MainDetector &detector) {
    Log &log = in.log;
    const std::string rule(23, '='), alarm(26, '!');
    log.line("PHANTOM_AREA) Данные для областей в детекторе");
    if (!detector) {
        log.line("  ОСНОВНОГО ДЕТЕКТОРА НЕТ!");
        log.line(rule);
        return;
    }
    int NAREA_DET = in.value<int>("число областей NAREA_DET");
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
        in.read("начало и конец области (мм), её вид", region.start, region.end, region.NTYPE2_AREA);
        log.line(plane == YX ? " Находится в пл. YX" : " Находится в пл. YZ");
        log.line(" Начало и конец области вдоль оси " + axis + ":");
        log.line(" " + axis + "1(мм)=", region.start);
        log.line(" " + axis + "2(мм)=", region.end);
        in.check(region.end >= region.start, "Конец области лежит перед её началом");
        in.check(region.NTYPE2_AREA == 1 || region.NTYPE2_AREA == 2, "Вид области: 1 - круг, 2 - многоугольник");
        log.line(" NTYPE2_AREA=", region.NTYPE2_AREA);
        log.line(region.NTYPE2_AREA == 1 ? " ТИП ОБЛАСТИ: КРУГ" : " ТИП ОБЛАСТИ: ПОЛИГОН");
        region.NTYPE2_AREA == 1 ? readCircle(in, region, plane == YX) : readPolygon(in, region);
        in.check(settle(region, detector), "Область лежит вне детектора или не имеет площади");
        log.line(" Число слоев области по " + axis + " =", region.layers);
        log.line(" Номер первого слоя области по " + axis + " =", region.first);
        log.line("-----------------");
        list.push_back(std::move(region));
    }
    log.line(rule);
}
