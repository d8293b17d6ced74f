// The tables by zone in the reports of the labs with task files. Each lab calls them in its order, with its titles.
#pragma once
#include "scoring/report.h"

template <class Scores> class ZoneReport {
public:
    ZoneReport(Log &log, const ZoneGrid &grid, const Matter &matter, const Scores &scores)
        : log(log)
        , scores(scores)
        , count(grid.zones()) {
        for (int NZ = 1; NZ <= count; ++NZ) masses.push_back(zoneMass(grid, matter, NZ));
    }

    void mass(const char *title, const Format &format, const char *sumTitle) {
        double sum = 0;
        log.line(title);
        zoneTable(log, format, count, [&](int NZ) { return sum += masses[std::size_t(NZ)], masses[std::size_t(NZ)]; });
        log.line(sumTitle, float(sum));
        rule(log, '=');
    }
    /// Returns the energy of all zones.
    double energy(const char *sumTitle) {
        double sum = 0;
        log.write("(12X,'HOMEP ЗOHЫ И ПOГЛOЩEHHAЯ ЭHEPГИЯ B ЗOHE [MэB]')");
        zoneTable(log, zoneEstimates, count, [&](int NZ) { return sum += deposited(NZ).value, deposited(NZ); });
        rule(log, '-');
        log.line(sumTitle, float(sum));
        rule(log, '-');
        return sum;
    }
    /// Of the energy that one history leaves.
    void variance(const char *title, const Format &format) {
        log.line(title);
        zoneTable(log, format, count, [&](int NZ) {
            const double error = deposited(NZ).error;
            return error * error * scores.norm();
        });
    }
    void dose(const char *title) {
        log.line(title);
        zoneTable(log, zoneEstimates, count, [&](int NZ) { return inGray(deposited(NZ), NZ); });
    }
    /// What photons leave along their path, in the zones with this flag.
    void averaged(const std::vector<char> &NZPR, const char *energyTitle, const char *doseTitle) {
        if (NZPR.empty()) return;
        for (bool dose : {false, true}) {
            rule(log, '-');
            log.line(dose ? doseTitle : energyTitle);
            log.line("            (Аналитическое осреднение)");
            for (int NZ = 1; NZ <= count; ++NZ) {
                if (!NZPR[std::size_t(NZ)]) continue;
                const Estimate all = scores.zone(Scores::EDEP_AN, NZ), shown = dose ? inGray(all, NZ) : all;
                log.write("(/,I4,') ',E10.4,2X,'+- ',E9.3,2X)", NZ, shown.value, shown.error);
            }
        }
    }

private:
    Estimate deposited(int NZ) const { return scores.zone(Scores::EDEP, NZ); }
    Estimate inGray(const Estimate &energy, int NZ) const {
        const double grams = masses[std::size_t(NZ)];
        return grams > 0 ? energy * (grayPerMeV / grams) : Estimate{};
    }

    Log &log;
    const Scores &scores;
    const int count;
    std::vector<double> masses{0}; // g, by zone from 1
};
