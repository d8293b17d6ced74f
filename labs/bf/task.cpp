#include "labs/bf/task.h"

std::vector<BfDepth> depthsOf(const BfTask &task) {
    std::vector<BfDepth> depths;
    if (task.NTGEOM == BfTask::semiInfinite && task.NSL() < BfTask::mostLayers) // what comes back from the medium
        depths.push_back({0.01 * task.substances[0].L0PH, 0.01, 0});
    double Z = 0, DSP = 0;
    for (int s = 0; s < task.LZ; ++s) {
        const BfSubstance &substance = task.substances[std::size_t(s)];
        for (int i = 1; i <= substance.NSL; ++i)
            depths.push_back({Z + substance.DZ * i / substance.NSL, DSP + substance.DSP * i / substance.NSL, s});
        Z += substance.DZ, DSP += substance.DSP;
    }
    return depths;
}

ZoneGrid zonesTo(const BfTask &task, const BfDepth &depth) {
    const BfSubstance &last = task.substances[std::size_t(depth.substance)];
    double end = depth.Z + (task.NTGEOM == BfTask::semiInfinite ? last.L0PH : 0);
    ZoneGrid grid;
    grid.LZ = depth.substance + 1;
    grid.ZG[2] = grid.LZ == 1 ? end : task.substances[0].DZ;
    if (grid.LZ == 2) grid.ZG[3] = end;
    grid.RG[2] = task.Rmax;
    grid.HOMEP = {0, task.substances[0].NV, task.substances[1].NV};
    return grid;
}
