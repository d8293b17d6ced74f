#include "labs/phantom/screen/view.h"
#include "labs/phantom/screen/figure.h"
#include "labs/shared/projections.h"
#include "platform/files/log.h"
#include "platform/text.h"
#include "shell/entry.h"
#include "shell/texts.h"
#include <cmath>

static constexpr int ink = 9, edge = 8, warning = 12, dashed = 0xFF00, solid = 0xFFFF;

static constexpr ProjectionQuestion question{
    "1234",
    {0, "Choose geometry for traectoties of particles: 1 ->XY  2 ->ZY  3 ->XYZ  4 ->ZX   Esc ->EXIT"},
    {12, "Keep geometry  "},
    {12, "Y / N ?"}};

PhantomView::PhantomView(PhantomTask &task, const LabWindow &window, Log &log)
    : task(task)
    , window(window)
    , log(log)
    , DZ(task.phantom.length())
    , DR(task.phantom.XY_MAX)
    , NZCZ(task.phantom.LZ) {
    const int X = window.nxp + 1, Y = window.nyp + 1;
    pane.ZX = true;
    pane.frames.outer = {155, 62, X - 135, Y - 60}; // nxmio, nymao, nxmao, nymio
    pane.frames.inner = {180, 87, X - 160, Y - 85}; // nxmir, nymar, nxmar, nymir
    pane.a_fi = 0.1, pane.a_psi = 0.6;
    pane.edge = pane.edgeInSpace = edge;

    const Corners &outer = pane.frames.outer, &inner = pane.frames.inner;
    log.line("==========PHAN_XYZ_DATA=============");
    log.line(" Полный размер графического окна(пикс):");
    log.line(" nxmio,nxmao:", outer.x1, outer.x2);
    log.line(" nymao,nymio:", outer.y1, outer.y2);
    log.line(" Размер области траекторий(пикс):");
    log.line(" nxmir,nxmar:", inner.x1, inner.x2);
    log.line(" nymar,nymir:", inner.y1, inner.y2);
    log.line(" первые данные для углов поворота в GEOM 3");
    log.line(" fi- угол поворота вокруг OX, psi- вокруг OY");
    log.line(" a_fi=(sin_fi)^2; b_fi=(cos_fi)^2");
    log.line(" a_fi=sin_fi,b_fi:", pane.a_fi, 1 - pane.a_fi);
    log.line(" a_psi=(sin_psi)^2; b_psi=(cos_psi)^2");
    log.line(" a_psi,b_psi:", pane.a_psi, 1 - pane.a_psi);
    log.line("=======================================");
    KNOP({.x1 = outer.x1, .y1 = outer.y1, .x2 = outer.x2, .y2 = outer.y2, .width = 4, .light = 178, .dark = 163});
}

void PhantomView::PHAN_XYZ_PODG(int NGEOM) {
    pane.NGEOM = NGEOM;
    pane.fit(DZ, DR);
    if (!std::exchange(logged[NGEOM], true)) logProjection();
}

void PhantomView::logProjection() {
    const Corners &box = pane.frames.projection;
    log.line("========= GEOM " + std::to_string(pane.NGEOM) + " ==============");
    log.line("---PHAN_XYZ_PODG) NGEOM=", pane.NGEOM);
    log.line(" Границы окна траекторий(пикс):");
    log.line(" nxmitr,nxmatr:", box.x1, box.x2);
    log.line(" nymatr,nymitr:", box.y1, box.y2);
    log.line(" Границы окна траекторий(см):");
    log.line(" xmitr,xmatr:", pane.xmitr, pane.xmatr);
    log.line(" ymatr,ymitr:", pane.ymatr, pane.ymitr);
    if (pane.NGEOM == 3)
        log.line(" Центр n0ox3,n0oy3:", pane.n0ox3, pane.n0oy3);
    else
        log.line(" Центр n0ox,n0oy:", pane.NGEOM == 1 ? pane.n0ox : box.x1, pane.n0oy);
    log.line(" DZ,DR=XY_MAX(см):", DZ, DR);
    log.line(" fi- угол поворота вокруг OX, psi- вокруг OY");
    const bool inSpace = pane.NGEOM == 3;
    if (inSpace) {
        log.line(" a_fi=(sin_fi)^2; b_fi=(cos_fi)^2");
        log.line(" a_psi=(sin_psi)^2; b_psi=(cos_psi)^2");
        log.line(" a_fi,b_fi:", pane.a_fi, 1 - pane.a_fi);
    }
    log.line(" sin_fi,cos_fi:", pane.sin_fi, pane.cos_fi);
    if (inSpace) log.line(" a_psi,b_psi:", pane.a_psi, 1 - pane.a_psi);
    log.line(" sin_psi,cos_psi:", pane.sin_psi, pane.cos_psi);
    if (!inSpace) {
        log.line(" Длина 1 пикс по X/Y (см/пикс):");
        log.line(" dx_tr,dy_tr:", pane.dx_tr, pane.dy_tr);
        log.line(" Число пикс в 1 см по X/Y (пикс/см):");
        log.line(" dpx_tr,dpy_tr:", 1 / pane.dx_tr, 1 / pane.dy_tr);
    }
    log.line("================================");
}

void PhantomView::nextZone() {
    NZCZ = NZCZ % task.phantom.LZ + 1;
    redraw();
}

// ---- the picture
void PhantomView::PHAN_XYZ_FIGURE() const { drawPhantom(task.phantom, task.rotation, pane, NZCZ); }

void PhantomView::PHAN_XYZ_UST() const {
    const Corners &box = pane.frames.projection;
    if (pane.NGEOM == 1) { // a square, and the axes on both sides of the middle
        ui::setColour(edge);
        ui::rectangle(false, box.x1, box.y1, box.x2, box.y2);
        ui::setColour(ink);
        ui::setLineStyle(dashed);
        ui::moveTo(pane.n0ox, box.y2), ui::lineTo(pane.n0ox, pane.n0oy);
        ui::lineTo(box.x1, pane.n0oy);
        ui::setLineStyle(solid);
    } else {
        pane.outline(DZ, DR);
    }
    pane.axes(DZ, DR);
}

void PhantomView::PHAN_XYZ_TXT() const {
    const Corners &outer = pane.frames.outer;
    auto size = [](double cm) { return formatted("(E9.3)", float(10 * cm)); };
    auto write = [&](int x, const std::string &text) { COLTEXTG(ink, outer.x1 + x, outer.y1, text); };
    write(10, pane.caption());
    write(200, "Xmax=Ymax(mm)= " + size(DR));
    if (pane.NGEOM == 1) {
        write(460, "IZ= " + formatted("(I2)", NZCZ));
        write(550, "Zmax(mm)= " + size(task.phantom.back(NZCZ)));
    } else {
        write(480, "Zmax(mm)= " + size(DZ));
    }
}

void PhantomView::redraw() const {
    ui::Batch together;
    ui::setFont(font::text);
    ZRN2_XYZ_ER(pane.frames, 0);
    PHAN_XYZ_FIGURE();
    PHAN_XYZ_UST();
    PHAN_XYZ_TXT();
    draw(tracks, 0, {});
}

void PhantomView::look() const {
    ui::Batch together;
    ZRN2_XYZ_ER(pane.frames, 0);
    PHAN_XYZ_UST();
}

void PhantomView::add(std::span<const TrackPoint> points, int ms, const std::function<bool()> &enough) {
    tracks.add(points);
    draw(points, ms, enough);
}

void PhantomView::draw(std::span<const TrackPoint> points, int ms, const std::function<bool()> &enough) const {
    if (pane.NGEOM != 1 || task.phantom.LZ == 1) return pane.draw(points, colours, ms, enough);
    std::vector<TrackPoint> shown(points.begin(), points.end());
    for (std::size_t i = 1; i < shown.size(); ++i) {
        double Z = shown[i - 1].Z;
        bool forward = Z <= shown[i].Z, inZone = task.phantom.front(NZCZ) <= Z && Z < task.phantom.back(NZCZ);
        if (!forward || !inZone) shown[i].PEN = true;
    }
    pane.draw(shown, colours, ms, enough);
}

// ---- what the user sets before the run
void PhantomView::PHAN_XYZ() {
    ui::setFont(font::text);
    PHAN_XYZ_PODG(2);
    look();
    chooseProjection(window, pane, question, [&] {
        auto show = [&] {
            PHAN_XYZ_PODG(pane.NGEOM);
            look();
        };
        show();
        if (pane.NGEOM == 3) ZRN2_G34_CH(window, pane, show);
    });
    redraw();
    chooseColours();
}

/// Zone by zone, the colour of its main substance; in projection XY that zone is shown.
void PhantomView::chooseColours() {
    const int y = window.MSG_BOX.y, LZ = task.phantom.LZ;
    MESSAGE(window, ink, " ");
    MESSAG_1(window, ink, 20, y, "IZ=     Substance=    Colour=         ");
    MESSAG_1(window, warning, 400, y, "Change colour:\"+\" \"-\"");
    if (LZ > 1) MESSAG_1(window, 155, 620, y, "Change IZ:\"->\"");
    MESSAG_1(window, ink, 780, y, "\"Y\"=OK  \"Esc\"=EXIT");

    int IZ = pane.NGEOM == 1 ? NZCZ : 1;
    auto substance = [&] { return task.phantom.zone(IZ).HOMEP; };
    ::chooseColours(window, {.number = 310,
                             .swatch = 350,
                             .end = 385,
                             .ink = 155,
                             .colour = [&]() -> int & { return task.phantom.NCOL_SB[std::size_t(substance()) - 1]; },
                             .show =
                                 [&] {
                                     MESSAG_1(window, 51, 60, y, formatted("(I2)", IZ));
                                     MESSAG_1(window, warning, 200, y, formatted("(I2)", substance()));
                                 },
                             .choose =
                                 [&](int arrow) {
                                     if (arrow != Key::right || LZ == 1) return false;
                                     if (pane.NGEOM == 1) nextZone();
                                     IZ = pane.NGEOM == 1 ? NZCZ : IZ % LZ + 1;
                                     return true;
                                 },
                             .redraw = [&] { redraw(); }});
}

/// The radius beside the figure, and the first region, which the beam should meet.
void PhantomView::showRadius() const {
    ui::Batch together;
    redraw();
    const Corners &outer = pane.frames.outer;
    const int x = (outer.x1 + outer.x2) / 2 - 100, y = outer.y2 - 22;
    const Rotation &rotation = task.rotation;
    COLTEXTG(ink, x, y, "R (cm) = " + formatted("(1P,E9.3)", rotation.RYZ_ROT));
    const char *trouble = !task.turns() ? "Источник за плоскостью вращения: поворота нет"
                          : rotation.leavesOut(task.phantom) ? "Круг должен охватывать всё тело"
                                                             : "";
    COLTEXTG(warning, x + 190, y, trouble);
    if (task.regions.plane != Regions::YZ || task.regions.list.empty()) return;
    const Region &region = task.regions.list[0];
    std::vector<ui::WorldPoint> border;
    for (std::size_t i = 0; i < region.XZ.size(); ++i)
        border.push_back({task.detector.ZDET1 + region.XZ[i] / 10, task.detector.Y0_DET + region.YB[i] / 10});
    TrackPane::Viewport inside(pane);
    ui::setColour(warning);
    ui::polygonW(false, border);
}

void PhantomView::PHAN_CHROT() {
    Rotation &rotation = task.rotation;
    const int y = window.MSG_BOX.y;
    ui::setFont(font::text);
    PHAN_XYZ_PODG(2);
    MESSAGE(window, ink, " ");
    COLTEXTG(71, 400, y, "To change radius of rotation:");
    COLTEXTG(13, 710, y, "<- ->");
    COLTEXTG(71, 820, y, "Esc-> EXIT");
    showRadius();
    const Position &iso = rotation.iso;
    const double before = rotation.RYZ_ROT, least = 1,
                 whole = 1.05 * std::hypot(DR + std::abs(iso.Y), std::max(iso.Z, DZ - iso.Z)), // the phantom
        most = std::min(whole, iso.Z - rotation.before);
    for (;;) {
        Key key = INKEY_1();
        if (key.KEY_CODE == Key::escape) break;
        double R = rotation.RYZ_ROT + (key.KEY_CODE2 == Key::left ? pane.dx_tr : -pane.dx_tr);
        if ((key.KEY_CODE2 != Key::left || R > most) && (key.KEY_CODE2 != Key::right || R < least)) continue;
        rotation.RYZ_ROT = R;
        showRadius();
    }
    if (rotation.RYZ_ROT != before) {
        log.line("======PHAN_CHROT=================");
        log.line(" Новые данные для вращения");
        log.line(" R вращения RYZ_ROT(см)=", rotation.RYZ_ROT);
        log.line(" Z плоскости вращения в YZ(см)(ОСК)=", rotation.ZPL());
        log.line("===================================");
    }
    MESSAGE(window, ink, " ");
}
