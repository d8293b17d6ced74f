// The measures of the dose pictures in the log: pixels of the window, mm of the detector.
#include "labs/phantom/dose_plane.h"
#include "platform/files/log.h"
#include <cmath>

// Both origins print the same x0, y0, because the constructor takes the corner from outer alone,
// whatever the plane. nx and ny repeat the constructor's margins of 320 and 200 pixels, so the two
// places must change together: an area of 1000 by 800 gives 680 and 600, and the longest axis is
// the smaller of them, 600.
void DosePlane::writeFrame(Log &log) const {
    const int nx = outer.x2 - outer.x1 - 320, ny = outer.y2 - outer.y1 - 200;
    log.line(" PHAN_GRDataIN)===== окно результатов 2D");
    log.line(" YX) n0x_xy,n0y_xy:", x0, y0);
    log.line(" YZ) n0z_yz,n0y_yz:", x0, y0);
    log.line(" nx,ny пикс=", nx, ny);
    log.line(" max длина осей X/Y/Z в пикс nlxyz_max=", std::min(nx, ny));
    log.line(" =====================================");
}

void DosePlane::writeAxis(Log &log) const {
    log.line("============== окно результатов 3D");
    log.line(" длина оси дозы по Y  пикс");
    log.line(" nrez_3d:", doseAxisLength);
    log.line(" max размер проекций на Y  пикс");
    // Height left between the relief's corner and the above3D pixels kept free at the top; y grows
    // downward, hence ground minus outer.y1.
    log.line(" nymax_3d:", ground - outer.y1 - above3D);
    log.line(" Y min для чистки окна  пикс");
    log.line(" nymin3d_erase:", outer.y2);
}

// Logs how doseAxis() arrived at an axis: the length, its mantissa and power of ten, the step and
// ticks, then the final length. For 150 mm in YX it writes C 1.5 and power 2, I 2, step 0.2 with 8
// ticks, and 160 mm at the end.
void DosePlane::writeScale(Log &log, const std::string &axis, double mm, const DoseAxis &a) const {
    const std::string own = YX() ? "_xy" : "_yz";
    const double C = mm / std::pow(10., a.power);
    log.line(" " + axis + "axmax" + own + "(мм)=", mm);
    log.line(" C,k" + axis + "st" + own + ":", C, a.power);
    log.line(" I,d" + axis + own + ",int" + axis + own + ":", std::lround(C), a.step, a.ticks);
    log.line(" окончательно " + axis + "axmax" + own + "(мм)=", a.length());
}

// Reports the map even while the relief is shown. Lengths are cut down with int as frame() cuts
// them, so the logged frame agrees with the drawn one. marks are used in the YZ branch alone.
void DosePlane::write(Log &log, const std::optional<Marks> &marks) const {
    const Corners end = image();
    const int lengthX = int(scaleX * axisX.length()), lengthY = int(scaleY * axisY.length());
    const int right = x0 + int(scaleX * std::max(axisX.length(), width()));
    // Pixels per cell stay fractional, as map() spreads the cells over whole pixels: 562 pixels
    // for 50 cells give 11.24.
    const double cellX = double(imageX()) / across(), cellY = double(imageY()) / up();
    if (YX()) {
        log.line("PHAN_GRXY1)================= GEOM XY ===================");
        writeScale(log, "x", width(), axisX);
        log.line("----------");
        writeScale(log, "y", height(), axisY);
        log.line("начало коорд(пикс) n0x_xy,n0y_xy:", x0, y0);
        log.line("ДЛИНЫ ОСЕЙ(пикс) nlx_xy,nly_xy:", lengthX, lengthY);
        log.line("Число пикс ОД в XY по X,Y(ndetx_xy,ndety_xy):", imageX(), imageY());
        // Screen y falls as Y rises, so the far end of the data is y1, the upper edge of the
        // image.
        log.line(" MAX данных по X,Y (пикс) nmx_xy,nmy_xy:", end.x2, end.y1);
        log.line(" число пикс в слое по X пл.XY dnpicx_xy=", cellX);
        log.line(" число пикс в слое по Y пл.XY dnpicy_xy=", cellY);
        log.line(" длина 1-го пикс оси X(XY) dpicx_xy(мм):", pixelX());
        log.line(" длина 1-го пикс оси Y(XY) dpicy_xy(мм):", pixelY());
        // Integer division cuts the interval, 605 pixels over 8 ticks to 75; the drawn ticks are
        // placed from mm and do not gather this error.
        log.line("интервал между метками(пикс) ndx_xy,ndy_xy:", lengthX / axisX.ticks, lengthY / axisY.ticks);
        log.line(" рамка окна DATA для XY:");
        log.line(" nxmir_xy,nxmar_xy:", x0, right);
        // Computed here and not with top(), which would give the height of the relief when inSpace
        // is set.
        log.line(" nymar_xy,nymir_xy:", y0 - int(scaleY * std::max(axisY.length(), height())), y0);
        log.line("PHAN_GRXY1)=============== END GEOM XY =================");
        return;
    }
    log.line("PHAN_GRYZ1)=================== GEOM YZ ===================");
    writeScale(log, "y", height(), axisY);
    writeScale(log, "z", width(), axisX);
    log.line(" начало коорд.(пикс) n0z_yz,n0y_yz:", x0, y0);
    log.line("ДЛИНЫ ОСЕЙ nlz_yz,nly_yz:", lengthX, lengthY);
    log.line("Число пикс ОД в YZ по Z,Y(ndetz_yz,ndety_yz):", imageX(), imageY());
    log.line(" MAX данных по Z,Y (пикс) nmz_yz,nmy_yz:", end.x2, end.y1);
    log.line(" число пикс в слое по Y(YZ) dnpicy_yz=", cellY);
    log.line(" число пикс в слое по Z(YZ) dnpicz_yz=", cellX);
    log.line(" длина 1-го пикс оси Z(YZ) dpicz_yz(мм):", pixelX());
    log.line(" длина 1-го пикс оси Y(YZ) dpicy_yz(мм):", pixelY());
    if (marks) {
        // flat() and not at(), so that the marks are map pixels in either view.
        const ui::Point iso = flat(marks->isocentre.Z, marks->isocentre.Y),
                        focus = flat(marks->focus.Z, marks->focus.Y);
        log.line("--------- Iso");
        log.line(" коорд. Iso в СКД(YZ пикс) NZD_ISO,NYD_ISO:", iso.x, iso.y);
        log.line("--------- FOCDOSE");
        log.line(" коорд. FOCDOSE в СКД(YZ пикс) NZ_FD,NY_FD:", focus.x, focus.y);
    }
    log.line(" интервал между метками(пикс) ndy_yz,ndz_yz:", lengthY / axisY.ticks, lengthX / axisX.ticks);
    log.line(" рамка окна DATA для YZ:");
    log.line(" nxmir_yz,nxmar_yz:", x0, right);
    log.line(" nymar_yz,nymir_yz:", y0 - int(scaleY * std::max(axisY.length(), height())), y0);
    log.line("PHAN_GRYZ1)================ END GEOM YZ =================");
}

// Measures the relief by putting corners of the layer through lifted() and logging differences
// between the resulting pixels. The order of subtraction takes X to run right, and Y left and
// upward, from the corner.
void DosePlane::writeView(Log &log) const {
    const std::string own = YX() ? "_xy3d" : "_yz3d", x = YX() ? "x" : "z", X = YX() ? "X" : "Z";
    const std::string pixels = YX() ? " (пикс)" : "";
    const ui::Point corner = lifted(0, 0, 0), endX = lifted(width(), 0, 0), endY = lifted(0, height(), 0);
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
    log.line(" alf" + own + "( гр)=", alfa);
    log.line(" cosalf" + own + ",sinalf" + own + ":", cosA, sinA);
    log.line(" bet" + own + "( гр)=", beta);
    log.line(" cosbet" + own + ",sinbet" + own + ":", cosB, std::sqrt(1 - cosB * cosB));
    pair(" отступы слева и справа для " + X + pixels, "nxleft", "nxright", endY.x - x0, outer.x2 - endX.x);
    log.line(" коорд. т.0 пикс");
    log.line(" n0" + x + own + ",n0y_3d:", x0_3D, ground);
    log.line(" число пикс в мм");
    log.line(" dnpic" + own + ":", scaleX * scale3D);
    length(" длина проекции оси " + X + " на X", "nlx2", endX.x - corner.x);
    length(" длина проекции оси Y на X", "nlx1", corner.x - endY.x);
    length(" длина проекции оси Y на Y", "nly", corner.y - endY.y);
    point(" координаты конца оси 0" + X, "0" + x, endX);
    point(" координаты конца оси 0Y", "0y", endY);
    point(" координаты 4-й т.", "4", lifted(width(), height(), 0));
    point(" координаты 5-й т.", "5", lifted(0, height(), rise));
    point(" координаты 6-й т.", "6", lifted(width(), height(), rise));
    log.line("----------------");
    // Pixels that a cell spans along both axes before turning. Both sides add to the projected
    // width and, flattened by cosB, to the height: 10 by 10 pixels at 45 and 75 degrees make
    // 14.14, logged as 14, and 14.14 * 0.259 = 3.66, logged as 4.
    const double dx = scaleX * scale3D * width() / across(), dy = scaleY * scale3D * height() / up();
    pair(std::string(" число пикс в проекциях воксела детектора на ") + (YX() ? "Z" : "X") + " и Y", "npx", "npy",
         int(std::lround(dx * cosA + dy * sinA)), int(std::lround((dx * sinA + dy * cosA) * cosB)));
    log.line("==============================================");
}
