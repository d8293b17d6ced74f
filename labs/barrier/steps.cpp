#include "labs/barrier/steps.h"
#include "labs/barrier/report.h"

template class TaskHistories<BarrierTask, BarrierScores>;

BarrierHistories::BarrierHistories(BarrierTask &task, Transport &t)
    : TaskHistories(task, t, task.ZRD) {
    report = [this](const Transport &t, Log &log) { ZRN2_NDP(*this, t, log); };
}
