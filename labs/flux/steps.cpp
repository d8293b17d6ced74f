#include "labs/flux/steps.h"
#include "labs/flux/report.h"

template class TaskHistories<FluxTask, FluxScores>;

FluxHistories::FluxHistories(FluxTask &task, Transport &t)
    : TaskHistories(task, t, task.ZRD) {
    report = [this](const Transport &t, Log &log) { ZRN5_NDP(*this, t, log); };
}

std::filesystem::path responseFileOf(std::filesystem::path file) {
    return file.replace_filename(file.stem().string() + "_rf.dat");
}

bool FluxHistories::emit(Transport &t) {
    if (!TaskHistories::emit(t)) return false;
    Particle &p = t.particle;
    p.NZD = planesBehind(task.ZRD, p.Z, 0);
    // A source on a plane inside does not cross it.
    if (p.WZ > 0 && p.NZI > 0 && p.NZI < int(task.ZRI.size()) && task.ZRI[std::size_t(p.NZI)] == p.Z) ++p.NZI;
    return true;
}
