// One layer of the main detector on the screen: a flat map, or a relief over the layer. YX shows a layer along Z with X
// across, YZ a column of X with Z across; Y is up in both.
#pragma once
#include "labs/phantom/dose_colours.h"
#include "labs/phantom/regions.h"
#include "platform/graphics.h"
#include "shell/track_frame.h"
#include <functional>
#include <optional>

/// An axis that is some round steps long: step and length in 10^power mm.
struct DoseAxis {
    int power = 0, ticks = 0;
    double step = 0;
    double length() const { return ticks * step * std::pow(10., power); } // mm
};
/// The axis for so many mm. From 5 to 10 steps long ones may end before the detector does.
DoseAxis doseAxis(double mm, Regions::Plane plane);

class DosePlane {
public:
    /// `outer` is the whole area of pictures and results.
    DosePlane(Regions::Plane plane, const MainDetector &detector, const Corners &outer);

    const Regions::Plane plane;
    int layer = 1;             // N_YX, N_YZ: the layer that is shown
    bool inSpace = false;      // N_2D3D: the relief, else the map
    bool columns3D = false;    // N3D_PL: the relief stands on columns
    int alfa, beta;            // the view of the relief, degrees
    int least = 2, most = 255; // colours that are drawn; the others look like no dose

    // Cells of the picture, from 1: i across, j up. Lengths in mm.
    bool YX() const { return plane == Regions::YX; }
    int across() const { return YX() ? detector.NX_DET : detector.NLAY_Z; }
    int up() const { return detector.NY_DET; }
    int layers() const { return YX() ? detector.NLAY_Z : detector.NX_DET; }
    double width() const { return YX() ? 20 * detector.X_DET : 10 * detector.Z_DET; }
    double height() const { return 20 * detector.Y_DET; }
    double depth() const { return 10 * (YX() ? detector.DZ_DET() : detector.DX_DET()); } // of a layer
    std::array<int, 3> cell(int i, int j) const { return YX() ? std::array{i, j, layer} : std::array{layer, j, i}; }

    /// Colour of every cell, i running fastest; without any the layer has no data.
    void draw(const std::vector<int> &colours, const DosePalette &palette) const;
    void fit(); // after another view of the relief

    /// The pixel of a place in the layer, on the map or on the ground of the relief.
    ui::Point at(double x, double y) const { return inSpace ? lifted(x, y, 0) : flat(x, y); }
    ui::Point flat(double x, double y) const;
    /// The cell of a pixel of the map; {0, 0} outside it.
    std::array<int, 2> cellAt(int x, int y) const;
    /// Size of a pixel, mm; and of the detector's image on the map, pixels.
    double pixelX() const { return 1 / scaleX; }
    double pixelY() const { return 1 / scaleY; }
    int imageX() const { return int(scaleX * width()); }
    int imageY() const { return int(scaleY * height()); }
    Corners image() const { return {x0, y0 - imageY(), x0 + imageX(), y0}; }
    int top() const; // what stands above the picture ends here

    /// For the log: the measures of the map (PHAN_GRXY1, PHAN_GRYZ1), with what lies in the plane of the regions; and
    /// those of the relief.
    struct Marks {
        Position isocentre, focus; // in the detector, mm
    };
    void write(Log &log, const std::optional<Marks> &marks) const;
    void writeView(Log &log) const;
    /// What the pictures of both planes have in common (PHAN_GRDATAIN).
    void writeFrame(Log &log) const;
    void writeAxis(Log &log) const; // of the dose

    /// Frame, axes and, over the drawn cells, the grid of the map.
    void frame() const;
    void grid() const;

private:
    void map(const std::vector<int> &colours, const DosePalette &palette) const;
    void box() const;
    void groundGrid() const;
    void doseGrid() const;
    void edges() const;
    void relief(const std::vector<int> &colours, const DosePalette &palette) const;
    ui::Point lifted(double x, double y, int up) const;
    /// Ticks at equal steps that leave their labels so much room.
    void ticks(const DoseAxis &axis, double end, int apart, const std::function<int(double)> &place,
               const std::function<void(double, const std::string &, bool last)> &draw) const;

    void writeScale(Log &log, const std::string &axis, double mm, const DoseAxis &a) const;

    static constexpr int doseAxisLength = 255; // pixels, when the dose axis is seen from the side
    static constexpr int above3D = 180, below3D = 100;

    const MainDetector &detector;
    Corners outer;
    DoseAxis axisX, axisY;
    int x0, y0;            // the corner of the map
    double scaleX, scaleY; // pixels a mm
    int ground = 0;        // y of the relief's corner
    int x0_3D = 0, rise = 0;
    double scale3D = 1, cosA = 1, sinA = 0, cosB = 0;
};
