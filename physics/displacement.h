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
    Direction turned = SDA(w, CA, drawAzimuth(random));
    double bend = random.RANDD(), before = bend * S, after = S - before;
    return {{turned, before * w.WX + after * turned.WX, before * w.WY + after * turned.WY,
             before * w.WZ + after * turned.WZ},
            bend};
}
