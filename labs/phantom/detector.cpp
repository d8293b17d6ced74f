#include "labs/phantom/detector.h"

void MainDetector::divide(int NX, int NY, int NZ) {
    NX_DET = NX, NY_DET = NY, NLAY_Z = NZ;
    most = {NX, NY, NZ};
    low = {X0_DET, Y0_DET, ZDET1};
    narrowest = std::min({DX_DET(), DY_DET(), DZ_DET()});
    perCm = {1 / DX_DET(), 1 / DY_DET(), 1 / DZ_DET()};
}
