// Direction and place at the end of a step without a field.
#pragma once
#include "physics/direction.h"

struct StepEnd {
    Direction direction;
    double X, Y, Z; // from the start of the step, in the unit of its length
};

/// A curved path, as two straight pieces with the whole turn between them.
struct BentPath : StepEnd {
    double bend; // share of the path before the turn
};

/// The path of a step of length S in the direction w whose deflection has the cosine CA. The turn happens anywhere with
/// equal chance; this gives the right mean way ahead, the right mean square way aside, and ties the way aside to the
/// new direction (random hinge, Fernandez-Varea and others 1993).
inline BentPath RTES(const Direction &w, double S, double CA, Random &random) {
    Azimuth side = drawAzimuth(random);
    double sine = std::sqrt(std::max(1 - CA * CA, 0.)), bend = random.RANDD(), after = (1 - bend) * S;
    Direction turned = Frame(w)(CA, sine * side.CF, sine * side.SF);
    return {{turned, bend * S * w.WX + after * turned.WX, bend * S * w.WY + after * turned.WY,
             bend * S * w.WZ + after * turned.WZ},
            bend};
}
