#include "labs/phantom/rotation.h"
#include <cmath>
#include <numbers>

void Rotation::draw(Random &random) {
    if (NROT < 1) return;
    double r = random.RANDD();
    if (KROT == 1) {
        UG_ROT = U1 + r * (U2 - U1);
        return;
    }
    std::size_t k = 0;
    for (double sum = P_ROT[0]; sum < r && k + 1 < U.size();) sum += P_ROT[++k];
    UG_ROT = U[k], NU_ROT = int(k) + 1;
}

void Rotation::turn(Particle &p) const {
    double angle = UG_ROT * std::numbers::pi / 180, C = std::cos(angle), S = std::sin(angle);
    double Y = p.Y - iso.Y, Z = p.Z - iso.Z, WY = p.WY, WZ = p.WZ;
    p.Y = iso.Y + C * Y - S * Z, p.Z = iso.Z + S * Y + C * Z;
    p.WY = C * WY - S * WZ, p.WZ = S * WY + C * WZ;
    p.A1 += 1;
}
