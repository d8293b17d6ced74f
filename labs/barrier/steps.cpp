#include "labs/barrier/steps.h"
#include "labs/barrier/report.h"

template class TaskHistories<BarrierTask, BarrierScores>;

static std::vector<double> allPlanes(const BarrierTask &task) {
    std::vector<double> planes = task.ZRI;
    planes.insert(planes.end(), task.ZRD.begin(), task.ZRD.end());
    return planes;
}

BarrierHistories::BarrierHistories(BarrierTask &task, Transport &t)
    : TaskHistories(task, t, allPlanes(task)) {
    report = [this](const Transport &t, Log &log) { ZRN2_NDP(*this, t, log); };
}
