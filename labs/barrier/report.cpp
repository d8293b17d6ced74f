#include "labs/barrier/report.h"
#include "scoring/target_report.h"
#include "scoring/zone_report.h"

using S = BarrierScores;

namespace {

class Report : TargetReport<BarrierTask, BarrierScores> {
public:
    using TargetReport::TargetReport;

    void write() {
        header();
        balance();
        zones();
    }

private:
    double energyOut = 0; // that left or missed the barrier, MeV per source particle

    void header();
    void balance();
    void zones();
};

void Report::header() {
    reportSource(log, scores.histories, scores.sum(S::WNS), sourceEnergy, decays);
    rule(log, '-');
    log.line(" ЧИСЛО СБОЕВ KSBOJ=", t.KSBOJ);
    log.line(" Потерянная энергия при сбоях PESB(MeV/hist):", scores.norm() > 0 ? t.PESB / scores.norm() : 0);
    rule(log, '=');
}

void Report::balance() {
    const double norm = scores.norm() > 0 ? scores.norm() : 1;
    for (S::Face face : {S::side, S::back, S::front}) {
        const double energy = escaped<double>(face, norm, "(MeV/hist)");
        log.line(" ВСЯ(MeV/hist)=", energy);
        if (face != S::front) log.line(std::string(34, '-'));
        energyOut += energy;
    }
    rule(log, '-');
    log.line(" ВСЯ ПОТЕРЯННАЯ ЭНЕРГИЯ(MeV/hist)=", float(energyOut));
    rule(log, '-');
    energyOut += missed<double>(norm, "(MeV/hist)");
    log.line(" Энергия остановившихся фотонов (MeV/hist)=", scores.sum(S::ESTOPG) / histories);
    rule(log, '-');
    log.line(" Вылетевший заряд (elem.charge/hist)=", scores.sum(S::QOUT) / histories);
    rule(log, '=');
}

void Report::zones() {
    ZoneReport tables(log, task.grid, t.matter, scores);
    tables.mass("----------- М А С С Ы   З О Н  ( г ) -------------", "(/,1(1X,4(I4,') ',1X,E11.5,1X)))",
                "------ МАССА ВСЕХ ЗОН ( г ) =");
    log.line(decays ? "         ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 РАСПАД"
                    : "        ВСЕ СЛЕДУЮЩИЕ РЕЗУЛЬТАТЫ НОРМИРОВАНЫ НА 1 ЧАСТИЦУ ИСТОЧНИКА");
    rule(log, '=');
    const double energy = tables.energy("ПOГЛOЩ-Я ЭHEPГИЯ BO BCEX ЗOHAX (MeV)=");
    tables.variance("   Дисперсия поглощенной энергии D(J) (MeV^2)", "(/,1(4(I4,') ',1P,E12.4,1X)))");
    rule(log, '-');
    log.line(" ВСЯ ЭНЕРГИЯ (баланс) [MeV] =", float(energyOut + energy + energyOfNoZone()));
    rule(log, '-');
    tables.dose("--------- ДОЗА В ЗОНЕ (Гр) ---------");
    tables.averaged(task.options.weights.NZPR, "*ПОГЛОЩЕННАЯ ЭНЕРГИЯ В СПЕЦ ЗОНАХ ОТ ФОТОНОВ (МэВ)",
                    "--- ДОЗА В СПЕЦ ЗОНАХ ОТ ФОТОНОВ(Гр) ---");
    rule(log, '=');
    log.write("('ВНИМАНИЕ! Все интегр-е и дифф-е хар-ки вычисляются по R от 0 до ',E9.3,' (см)')",
              float(task.radius()));
    rule(log, '=');
    log.write("(18X,'I N T E G R A L ',15X,'R E S U L T S')");
    rule(log, '=');
}

} // namespace

void ZRN2_NDP(const BarrierHistories &run, const Transport &t, Log &log) {
    Report(run.task, run.scores, t, log).write();
    reportDepths(run, t, log);
    if (run.task.slots() > 0) reportDistributions(run, t, log);
    rule(log, '-');
}
