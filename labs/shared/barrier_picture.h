// The picture of a plane barrier beside the results of BF and ALBEDO: Z from the front face to the right, Y upwards,
// both in the same scale. The beam enters in the middle of the left edge; an oblique one goes upwards.
#pragma once
#include "labs/shared/track_view.h"

class Log;

struct BarrierPicture : TrackPane {
    static constexpr int paper = 135, ink = 1;
    static constexpr const char *letters = "t'Arial Cyr'h16w8";

    /// The frame with the picture in it; the texts stand between the two.
    void place(const Corners &outer, const Corners &inner);
    void logPlaces(Log &log, const std::string &routine, const Corners &results) const;
    /// Z up to `length` cm, and as many centimetres a pixel upwards. The beam's axis lies in the picture.
    void scale(double length, const Direction &beam);
    /// The letter of the direction that the beam leans to; it is drawn upwards.
    const char *upwards() const;

    /// Frame, names of the axes, and the source's letter.
    void drawFrame() const;
    struct Layer {
        double end; // depth of its back, cm
        int colour;
    };
    /// The matter over the full height; it covers older tracks.
    void drawLayers(std::span<const Layer> layers) const;
};
