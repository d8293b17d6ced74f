// bench KIND ENERGY SUBSTANCE THICKNESS [options]: histories a second on one core, and what becomes of the energy.
// bench TASKFILE [options]: the same for the task of a lab, with its report.
#include "constants/file.h"
#include "platform/files/codepage.h"
#include "platform/files/stop.h"
#include "tests/bench_task.h"
#include "tests/pencil_beam.h"
#include <charconv>
#include <chrono>
#include <cstdio>
#include <span>
#include <string_view>

namespace {

constexpr const char *usage = R"(bench KIND ENERGY SUBSTANCE THICKNESS [options]
  KIND        photon, electron, positron or proton
  ENERGY      MeV
  SUBSTANCE   name or number of a substance of the constants file
  THICKNESS   of the cylinder along the beam, cm; its radius is 50 cm
  --histories N       as many as two seconds allow unless given
  --seed N            start point of the random numbers
  --cutoff MEV        0.01 unless given
  --local-electrons   the energy of electrons stays where they start
  --every-step        follows electrons step by step also where they can reach no surface
  --slabs N           deposited energy by depth
  --constants FILE    instead of the one for this energy
bench TASKFILE [options]: of BARRIER (.de2), BREMSSTRAHLUNG (.dbr), FLUX (.de5) or PHANTOM (.dfm)
  --histories N       as many as the file says unless given
  --seed N            start point of the random numbers
  --report FILE       the lab's results file
)";

constexpr std::array<std::string_view, 4> kinds{"photon", "electron", "positron", "proton"};

double seconds(auto &&work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// A loop of fixed work, to compare figures of different machines and days.
double yardstick() {
    volatile double result = 0;
    return seconds([&] {
        std::uint64_t x = 88172645463325252u;
        double sum = 0;
        for (int i = 0; i < 40'000'000; ++i) {
            x ^= x << 13, x ^= x >> 7, x ^= x << 17;
            double u = double((x >> 11) + 1) * 0x1p-53;
            sum -= std::log(u) * std::sqrt(u);
        }
        result = sum;
    });
}

template <class Number> Number number(std::string_view text) {
    Number value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        throw LabStop("'" + std::string(text) + "' is not a number of this kind");
    return value;
}

/// "lead" finds the first substance whose name begins so, without regard to case and brackets.
int substance(const Constants &c, std::string wanted) {
    if (wanted == "aluminium") wanted = "aluminum"; // as the file spells them
    if (wanted == "titanium") wanted = "titanum";
    if (wanted.find_first_not_of("0123456789") == wanted.npos)
        if (int NB = number<int>(wanted); NB >= 1 && NB <= c.KCB) return NB;
    std::string names;
    for (int i = 0; i < c.KCB; ++i) {
        std::string name = lowerCase(from1251(std::string(c.namesb[i], sizeof c.namesb[i])));
        name.erase(0, name.find_first_not_of("( "));
        name.erase(name.find_last_not_of(") ") + 1);
        if (name.starts_with(wanted)) return i + 1;
        names += "\n  " + std::to_string(i + 1) + " " + name;
    }
    throw LabStop("no such substance; the file has" + names);
}

void show(const std::string &what, PencilBeam::Result r) {
    if (r.mean > 0) std::printf("  %-26s %10.5f +- %.5f\n", what.c_str(), r.mean, r.error);
}

void report(const PencilBeam &beam, const PencilBeam::Task &task) {
    std::puts("Per source particle, energies in MeV:");
    show("deposited", beam.deposited());
    for (int slab = 0; task.slabs > 1 && slab < task.slabs; ++slab) {
        char place[64];
        double width = task.thickness / task.slabs;
        std::snprintf(place, sizeof place, "  %.4g to %.4g cm", slab * width, (slab + 1) * width);
        show(place, beam.depositedInSlab(slab));
    }
    constexpr std::array<const char *, 3> faces{"front: ", "back: ", "side: "};
    for (std::size_t face = 0; face < faces.size(); ++face) {
        for (std::size_t kind = 0; kind < kinds.size(); ++kind) {
            show(faces[face] + std::string(kinds[kind]) + "s", beam.number(int(kind), PencilBeam::Face(face)));
            show("  their energy", beam.energy(int(kind), PencilBeam::Face(face)));
        }
    }
    if (beam.t.KSBOJ) std::printf("  %d steps failed with %.3g MeV in all\n", beam.t.KSBOJ, beam.t.PESB);
}

/// Tries ever longer runs until one is long enough to tell.
std::int64_t historiesIn(double wanted, const Matter &matter, PencilBeam::Task task) {
    for (task.histories = 100;; task.histories *= 4) {
        PencilBeam beam(matter, task);
        double time = seconds([&] { beam.run(); });
        if (time > 0.1 * wanted) return std::int64_t(double(task.histories) * wanted / time);
    }
}

int runTask(std::span<char *> arguments, const std::filesystem::path &install) {
    TaskRunOptions task;
    task.file = arguments[0], task.install = install;
    for (std::size_t i = 1; i < arguments.size(); i += 2) {
        std::string_view option = arguments[i], value = i + 1 < arguments.size() ? arguments[i + 1] : "";
        if (option == "--histories")
            task.histories = number<std::int64_t>(value);
        else if (option == "--seed")
            task.seed = number<int>(value);
        else if (option == "--report")
            task.report = value;
        else
            return std::fputs(usage, stderr), 2;
    }
    return benchTask(task);
}

int bench(std::span<char *> arguments) {
    const std::filesystem::path install = std::filesystem::canonical("/proc/self/exe").parent_path() / "../install";
    if (!arguments.empty() && isTaskFile(arguments[0])) return runTask(arguments, install);
    auto kind = arguments.size() < 4 ? kinds.end() : std::find(kinds.begin(), kinds.end(), arguments[0]);
    if (kind == kinds.end()) return std::fputs(usage, stderr), 2;
    PencilBeam::Task task;
    task.kind = int(kind - kinds.begin());
    task.energy = number<double>(arguments[1]);
    task.thickness = number<double>(arguments[3]);
    task.histories = 0;
    int file = task.energy <= 3 ? 1 : task.energy <= 15 ? 2 : task.energy <= 100 ? 3 : 4;
    std::filesystem::path constants = install / ("dat" + std::to_string(file) + "demo.fce");
    for (std::size_t i = 4; i < arguments.size(); ++i) {
        std::string_view option = arguments[i];
        auto value = [&]() -> std::string_view { return ++i < arguments.size() ? arguments[i] : ""; };
        if (option == "--histories")
            task.histories = number<std::int64_t>(value());
        else if (option == "--seed")
            task.seed = number<int>(value());
        else if (option == "--cutoff")
            task.cutoff = number<double>(value());
        else if (option == "--local-electrons")
            task.localElectrons = true;
        else if (option == "--every-step")
            task.everyStep = true;
        else if (option == "--slabs")
            task.slabs = number<int>(value());
        else if (option == "--constants")
            constants = value();
        else
            return std::fputs(usage, stderr), 2;
    }
    if (!(task.energy > 0 && task.thickness > 0 && task.histories >= 0 && task.slabs > 0))
        throw LabStop("energy, thickness and slabs must be above 0");
    auto tables = std::make_unique<Constants>();
    readConstants(constants, *tables);
    task.substance = substance(*tables, lowerCase(arguments[2]));

    Matter matter(*tables);
    if (task.histories == 0) task.histories = historiesIn(2, matter, task);
    PencilBeam beam(matter, task);
    double time = seconds([&] { beam.run(); });
    std::printf("%.0f histories a second on one core (%lld in %.2f s; yardstick loop %.2f s)\n",
                double(task.histories) / time, static_cast<long long>(task.histories), time, yardstick());
    report(beam, task);
    return 0;
}

} // namespace

int main(int count, char **arguments) {
    try {
        return bench(std::span(arguments + 1, std::size_t(count - 1)));
    } catch (const LabStop &stop) { return std::fprintf(stderr, "bench: %s\n", stop.what()), 1; }
}
