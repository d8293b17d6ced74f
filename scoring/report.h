// What the reports of several labs are made of.
#pragma once
#include "constants/units.h"
#include "physics/matter.h"
#include "physics/zones.h"
#include "platform/files/log.h"
#include "scoring/estimate.h"
#include <chrono>
#include <filesystem>
#include <functional>

/// A line across the page.
void rule(Log &log, char mark, int width = 80);
/// Free lines, one after another.
void lines(Log &log, std::initializer_list<std::string_view> texts);
void lines(Log &log, const std::vector<const char *> &texts);

/// The rows of a table, cell by cell: rows.add(Z, number, energy) and log.write("(1(1P,E12.6,4E11.4))", rows.cells). An
/// estimate takes two cells.
struct Rows {
    std::vector<double> cells;

    template <class... T> void add(const T &...values) { (one(values), ...); }

private:
    void one(double value) { cells.push_back(value); }
    void one(const Estimate &e) { cells.insert(cells.end(), {e.value, e.error}); }
};

/// The running sum of a distribution at its bounds, from 0 at the first to the whole at the last.
class RunningSum {
public:
    void add(double value) { sums.push_back(sums.back() + value); }
    double operator[](int bound) const { return sums[std::size_t(bound)]; }
    double whole() const { return sums.back(); }
    double percent(int bound) const { return whole() > 0 ? 100 * (*this)[bound] / whole() : 0; }

private:
    std::vector<double> sums{0};
};

/// What the results are divided by: histories or decays, and the weight of their source particles.
void reportNorm(Log &log, std::int64_t histories, double WNS, bool decays);
/// How a report begins: with that, and the mean energy of the source particles, MeV.
void reportSource(Log &log, std::int64_t histories, double WNS, double energy, bool decays);

/// A value or an estimate of each zone, of(NZ), behind the number of the zone.
template <class Of> void zoneTable(Log &log, const Format &format, int zones, Of of) {
    std::vector<Value> cells;
    for (int NZ = 1; NZ <= zones; ++NZ) {
        cells.emplace_back(std::int64_t(NZ));
        Rows row;
        row.add(of(NZ));
        for (double cell : row.cells) cells.emplace_back(cell);
    }
    log.write(format, cells);
}
inline constexpr Format zoneEstimates = "(/,1(2(I4,') ',1P,E11.5,2X,'+- ',1P,E10.4,2X)))";

/// A report of its own while a run goes on. A file that can't be written is told, and the run goes on without it.
void reportBetween(const std::filesystem::path &file, Log &log, const std::function<void(Log &)> &report);

/// Mass of a zone, or of its part between two planes, g. Vacuum has none, whatever density its substance is given.
double zoneMass(const ZoneGrid &grid, const Matter &matter, int NZ, double from = 0, double to = 1e30);

/// Date and time of day in the log; then under a title, between two lines of crosses.
void logNow(Log &log);
void logMoment(Log &log, std::string_view title);
/// Tells the log when a run starts and stops, and how long it took.
class RunTimes {
public:
    explicit RunTimes(Log &log);
    void stop();

private:
    Log &log;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};
