#include "scoring/report.h"
#include "platform/files/stop.h"
#include <ctime>
#include <numbers>

void rule(Log &log, char mark, int width) { log.write("(A)", std::string(std::size_t(width), mark)); }

void lines(Log &log, std::initializer_list<std::string_view> texts) {
    for (std::string_view text : texts) log.line(text);
}
void lines(Log &log, const std::vector<const char *> &texts) {
    for (const char *text : texts) log.line(text);
}

void reportNorm(Log &log, std::int64_t histories, double WNS, bool decays) {
    log.line(decays ? " ВНИМАНИЕ! Источник - радионуклид. Нормировка на число распадов."
                    : " ВНИМАНИЕ! Нормировка на число испущенных частиц (историй).");
    log.line(decays ? "                    Число распадов Nhist =" : "                    Число историй Nhist =",
             histories);
    decays ? log.write("(5X,'CУMMA КВАНТОВЫХ ВЫХОДОВ ЧАСТИЦ ИCTOЧHИKA WNS =',1P,E12.4)", WNS)
           : log.write("(5X,'CУMMAPHЫЙ BEC ИCTOЧHИKA (число частиц) WNS =',1P,E12.4)", WNS);
}

void reportSource(Log &log, std::int64_t histories, double WNS, double energy, bool decays) {
    log.line(" ЧИСЛО ИСТОРИЙ = ", histories);
    rule(log, '=');
    reportNorm(log, histories, WNS, decays);
    log.line("          Средняя энергия источника (МэВ) =", float(energy));
    rule(log, '=');
}

void reportBetween(const std::filesystem::path &file, Log &log, const std::function<void(Log &)> &report) {
    try {
        Log out;
        out.replace(file);
        report(out);
        out.close();
    } catch (const LabStop &stop) { log.line(stop.what()); }
}

double zoneMass(const ZoneGrid &grid, const Matter &matter, int NZ, double from, double to) {
    const auto IR = std::size_t(grid.ring(NZ)), IZ = std::size_t(grid.layer(NZ));
    const Medium &medium = matter[grid.HOMEP[std::size_t(NZ)]];
    const double thickness = std::min(to, grid.ZG[IZ + 1]) - std::max(from, grid.ZG[IZ]);
    if (medium.vacuum || thickness <= 0) return 0;
    return std::numbers::pi * (grid.RG[IR + 1] * grid.RG[IR + 1] - grid.RG[IR] * grid.RG[IR]) * thickness * medium.RO;
}

static constexpr Format timeOfDay{"(' Hours: ',I2,' Minutes: ',I2,' Seconds: ',I2)"};

void logNow(Log &log) {
    std::time_t now = std::time(nullptr);
    std::tm day{};
    localtime_r(&now, &day);
    log.write("(' Year: ',I4,' Month: ',I2,' Date: ',I2)", day.tm_year + 1900, day.tm_mon + 1, day.tm_mday);
    log.write(timeOfDay, day.tm_hour, day.tm_min, day.tm_sec);
}

void logMoment(Log &log, std::string_view title) {
    const std::string crosses(44, '+');
    log.line(crosses);
    log.line(title);
    logNow(log);
    log.line(crosses);
}

RunTimes::RunTimes(Log &log)
    : log(log) {
    logMoment(log, "START   M O N T E   C A R L O");
}

void RunTimes::stop() {
    auto passed = std::chrono::steady_clock::now() - start;
    auto seconds = std::chrono::duration_cast<std::chrono::seconds>(passed).count();
    logMoment(log, "STOP   M O N T E   C A R L O");
    if (seconds == 0) return;
    log.line("Time Calculation:");
    log.write(timeOfDay, seconds / 3600, seconds / 60 % 60, seconds % 60);
}
