#include "tests/bench_task.h"
#include "labs/barrier/report.h"
#include "labs/bremsstrahlung/report.h"
#include "labs/flux/report.h"
#include "labs/phantom/results/report.h"
#include "physics/constants_readers.h"
#include "platform/files/codepage.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <iterator>

namespace {

/// A task whose constants are loaded.
struct Loaded {
    const TaskRunOptions &options;
    RecordReader &in;
    const TaskHeader &head;
    Transport &t;
    std::filesystem::path radionuclides() const { return options.install / "ist_rad.txt"; }
};

void barrier(Loaded &loaded) {
    BarrierTask task(loaded.in, loaded.head.type, loaded.radionuclides(), loaded.t);
    if (loaded.options.histories > 0) task.run.NISTM = loaded.options.histories;
    BarrierHistories run(task, loaded.t);
    ZARNE2(run, loaded.t);
}

void bremsstrahlung(Loaded &loaded) {
    BremsstrahlungTask task(loaded.in, loaded.radionuclides(), loaded.t);
    if (loaded.options.histories > 0) task.run.NISTM = loaded.options.histories;
    BremsstrahlungHistories run(task, loaded.t);
    ZARNE44(run, loaded.t);
}

void flux(Loaded &loaded) {
    FluxTask task(loaded.in, loaded.radionuclides(), loaded.t);
    if (loaded.options.histories > 0) task.run.NISTM = loaded.options.histories;
    FluxHistories run(task, loaded.t);
    if (!loaded.options.report.empty()) run.responseFile = responseFileOf(loaded.options.report);
    ZARNE5(run, loaded.t);
}

void phantom(Loaded &loaded) {
    readSecondTitle(loaded.in, loaded.t.log);
    PhantomTask task(loaded.in, {loaded.options.file, loaded.radionuclides()}, loaded.t);
    if (loaded.options.histories > 0) task.run.NISTM = loaded.options.histories;
    PhantomHistories run(task, loaded.t);
    ZARNE_PHANTOM(run, loaded.t);
}

/// The labs that run from task files, by the extension of these.
const struct TaskLab {
    const char *extension, *name;
    bool typed; // the file begins with its type
    void (*run)(Loaded &);
} labs[] = {{".de2", "BARRIER", true, barrier},
            {".dbr", "BREMSSTRAHLUNG", false, bremsstrahlung},
            {".de5", "FLUX", false, flux},
            {".dfm", "PHANTOM", false, phantom}};

const TaskLab *labOf(const std::filesystem::path &file) {
    std::string extension = lowerCase(file.extension().string());
    auto lab = std::find_if(std::begin(labs), std::end(labs), [&](auto &one) { return extension == one.extension; });
    return lab == std::end(labs) ? nullptr : lab;
}

} // namespace

bool isTaskFile(const std::filesystem::path &file) { return labOf(file); }

int benchTask(const TaskRunOptions &options) {
    const TaskLab &lab = *labOf(options.file);
    Log log;
    if (!options.report.empty()) log.replace(options.report);
    RecordReader in(options.file);
    beginResults(log, lab.name, options.file);
    TaskHeader head = readTaskHeader(in, log, lab.typed);
    LoadedConstants constants;
    Cutoffs cutoffs = ZRN2_CONST(constants, constantsFile(options.file.parent_path(), head.constants), log);
    Random random(options.seed);
    Transport t(*constants.matter, random, log);
    cutoffs.applyTo(t);

    Loaded loaded{options, in, head, t};
    auto start = std::chrono::steady_clock::now();
    try {
        lab.run(loaded);
    } catch (const LabStop &) { // the file tells how far it came, as in the lab
        log.close();
        throw;
    }
    double time = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    log.close();
    std::printf("%.0f histories a second on one core (%lld in %.2f s)\n", double(t.NIST) / time,
                static_cast<long long>(t.NIST), time);
    return 0;
}
