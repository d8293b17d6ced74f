#include "labs/phantom/screen/dose_log.h"
#include "platform/files/log.h"
#include <cmath>

void writeFrame(Log &log, const DoseMap &map) {
    const int nx = map.outer.x2 - map.outer.x1 - 320, ny = map.outer.y2 - map.outer.y1 - 200;
    log.line(" PHAN_GRDataIN)===== окно результатов 2D");
    log.line(" YX) n0x_xy,n0y_xy:", map.x0, map.y0);
    log.line(" YZ) n0z_yz,n0y_yz:", map.x0, map.y0);
    log.line(" nx,ny пикс=", nx, ny);
    log.line(" max длина осей X/Y/Z в пикс nlxyz_max=", std::min(nx, ny));
    log.line(" =====================================");
}

void writeDoseAxis(Log &log, const DoseRelief &relief) {
    log.line("============== окно результатов 3D");
    log.line(" длина оси дозы по Y  пикс");
    log.line(" nrez_3d:", relief.doseAxisLength);
    log.line(" max размер проекций на Y  пикс");
    log.line(" nymax_3d:", relief.ground - relief.map.outer.y1 - relief.above);
    log.line(" Y min для чистки окна  пикс");
    log.line(" nymin3d_erase:", relief.map.outer.y2);
}

static void writeScale(Log &log, const std::string &axis, const std::string &own, double mm, const DoseAxis &a) {
    const double C = mm / std::pow(10., a.power);
    log.line(" " + axis + "axmax" + own + "(мм)=", mm);
    log.line(" C,k" + axis + "st" + own + ":", C, a.power);
    log.line(" I,d" + axis + own + ",int" + axis + own + ":", std::lround(C), a.step, a.ticks);
    log.line(" окончательно " + axis + "axmax" + own + "(мм)=", a.length());
}

void writeMap(Log &log, const DoseMap &map, const std::optional<PlaneMarks> &marks) {
    const DoseLayer &layer = map.layer;
    const DoseAxis &axisX = map.axisX, &axisY = map.axisY;
    const Corners frame = map.frame(), end = map.image();
    const int lengthX = int(map.scaleX * axisX.length()), lengthY = int(map.scaleY * axisY.length());
    const double cellX = double(map.imageX()) / layer.across(), cellY = double(map.imageY()) / layer.up();
    if (layer.YX()) {
        log.line("PHAN_GRXY1)================= GEOM XY ===================");
        writeScale(log, "x", "_xy", layer.width(), axisX);
        log.line("----------");
        writeScale(log, "y", "_xy", layer.height(), axisY);
        log.line("начало коорд(пикс) n0x_xy,n0y_xy:", map.x0, map.y0);
        log.line("ДЛИНЫ ОСЕЙ(пикс) nlx_xy,nly_xy:", lengthX, lengthY);
        log.line("Число пикс ОД в XY по X,Y(ndetx_xy,ndety_xy):", map.imageX(), map.imageY());
        log.line(" MAX данных по X,Y (пикс) nmx_xy,nmy_xy:", end.x2, end.y1);
        log.line(" число пикс в слое по X пл.XY dnpicx_xy=", cellX);
        log.line(" число пикс в слое по Y пл.XY dnpicy_xy=", cellY);
        log.line(" длина 1-го пикс оси X(XY) dpicx_xy(мм):", map.pixelX());
        log.line(" длина 1-го пикс оси Y(XY) dpicy_xy(мм):", map.pixelY());
        log.line("интервал между метками(пикс) ndx_xy,ndy_xy:", lengthX / axisX.ticks, lengthY / axisY.ticks);
        log.line(" рамка окна DATA для XY:");
        log.line(" nxmir_xy,nxmar_xy:", map.x0, frame.x2);
        log.line(" nymar_xy,nymir_xy:", frame.y1, map.y0);
        log.line("PHAN_GRXY1)=============== END GEOM XY =================");
        return;
    }
    log.line("PHAN_GRYZ1)=================== GEOM YZ ===================");
    writeScale(log, "y", "_yz", layer.height(), axisY);
    writeScale(log, "z", "_yz", layer.width(), axisX);
    log.line(" начало коорд.(пикс) n0z_yz,n0y_yz:", map.x0, map.y0);
    log.line("ДЛИНЫ ОСЕЙ nlz_yz,nly_yz:", lengthX, lengthY);
    log.line("Число пикс ОД в YZ по Z,Y(ndetz_yz,ndety_yz):", map.imageX(), map.imageY());
    log.line(" MAX данных по Z,Y (пикс) nmz_yz,nmy_yz:", end.x2, end.y1);
    log.line(" число пикс в слое по Y(YZ) dnpicy_yz=", cellY);
    log.line(" число пикс в слое по Z(YZ) dnpicz_yz=", cellX);
    log.line(" длина 1-го пикс оси Z(YZ) dpicz_yz(мм):", map.pixelX());
    log.line(" длина 1-го пикс оси Y(YZ) dpicy_yz(мм):", map.pixelY());
    if (marks) {
        const ui::Point iso = map.at(marks->isocentre.Z, marks->isocentre.Y),
                        focus = map.at(marks->focus.Z, marks->focus.Y);
        log.line("--------- Iso");
        log.line(" коорд. Iso в СКД(YZ пикс) NZD_ISO,NYD_ISO:", iso.x, iso.y);
        log.line("--------- FOCDOSE");
        log.line(" коорд. FOCDOSE в СКД(YZ пикс) NZ_FD,NY_FD:", focus.x, focus.y);
    }
    log.line(" интервал между метками(пикс) ndy_yz,ndz_yz:", lengthY / axisY.ticks, lengthX / axisX.ticks);
    log.line(" рамка окна DATA для YZ:");
    log.line(" nxmir_yz,nxmar_yz:", map.x0, frame.x2);
    log.line(" nymar_yz,nymir_yz:", frame.y1, map.y0);
    log.line("PHAN_GRYZ1)================ END GEOM YZ =================");
}

void writeRelief(Log &log, const DoseRelief &relief) {
    const DoseMap &map = relief.map;
    const DoseLayer &layer = map.layer;
    const double width = layer.width(), height = layer.height();
    const std::string own = layer.YX() ? "_xy3d" : "_yz3d", x = layer.YX() ? "x" : "z", X = layer.YX() ? "X" : "Z";
    const std::string pixels = layer.YX() ? " (пикс)" : "";
    const ui::Point corner = relief.at(0, 0), endX = relief.at(width, 0), endY = relief.at(0, height);
    auto pair = [&](const std::string &heading, const std::string &first, const std::string &second, int a, int b) {
        log.line(heading);
        log.line(" " + first + own + "," + second + own + ":", a, b);
    };
    auto point = [&](const std::string &heading, const std::string &number, ui::Point p) {
        pair(heading + pixels, "nx" + number, "ny" + number, p.x, p.y);
    };
    auto length = [&](const std::string &heading, const std::string &name, int a) {
        log.line(heading + pixels);
        log.line(" " + name + own + ":", a);
    };
    log.line(" alf" + own + "( гр)=", relief.alfa);
    log.line(" cosalf" + own + ",sinalf" + own + ":", relief.cosA, relief.sinA);
    log.line(" bet" + own + "( гр)=", relief.beta);
    log.line(" cosbet" + own + ",sinbet" + own + ":", relief.cosB, std::sqrt(1 - relief.cosB * relief.cosB));
    pair(" отступы слева и справа для " + X + pixels, "nxleft", "nxright", endY.x - map.x0, map.outer.x2 - endX.x);
    log.line(" коорд. т.0 пикс");
    log.line(" n0" + x + own + ",n0y_3d:", relief.x0, relief.ground);
    log.line(" число пикс в мм");
    log.line(" dnpic" + own + ":", map.scaleX * relief.scale);
    length(" длина проекции оси " + X + " на X", "nlx2", endX.x - corner.x);
    length(" длина проекции оси Y на X", "nlx1", corner.x - endY.x);
    length(" длина проекции оси Y на Y", "nly", corner.y - endY.y);
    point(" координаты конца оси 0" + X, "0" + x, endX);
    point(" координаты конца оси 0Y", "0y", endY);
    point(" координаты 4-й т.", "4", relief.at(width, height));
    point(" координаты 5-й т.", "5", relief.at(0, height, relief.rise));
    point(" координаты 6-й т.", "6", relief.at(width, height, relief.rise));
    log.line("----------------");
    const double dx = map.scaleX * relief.scale * width / layer.across(),
                 dy = map.scaleY * relief.scale * height / layer.up();
    pair(std::string(" число пикс в проекциях воксела детектора на ") + (layer.YX() ? "Z" : "X") + " и Y", "npx", "npy",
         int(std::lround(dx * relief.cosA + dy * relief.sinA)),
         int(std::lround((dx * relief.sinA + dy * relief.cosA) * relief.cosB)));
    log.line("==============================================");
}
