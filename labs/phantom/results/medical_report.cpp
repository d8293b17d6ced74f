// What a PHANTOM run means for the treatment that it simulates: doses in the focus and in the regions.
#include "labs/phantom/source/norm_notes.h"
#include "labs/phantom/results/report.h"

namespace {

void irradiation(Log &log, const Rotation &rotation, double teta) {
    log.line("      Т И П    О Б Л У Ч Е Н И Я");
    if (rotation.NROT < 1) {
        log.line(" Статическое однопольное");
        teta == 0 ? log.line(" Направление оси пучка вдоль оси Z (0 град)")
                  : log.line(" Угол между осью пучка и осью Z (град) =", teta);
    } else if (rotation.KROT == 1) {
        log.line(" Ротационное от U1 до U2 относительно оси Z");
        log.line(" U1(град) =", rotation.U1);
        log.line(" U2(град) =", rotation.U2);
    } else {
        log.line(" Статическое многопольное.");
        log.line(" Число направлений =", rotation.U.size());
        for (std::size_t k = 0; k < rotation.U.size(); ++k)
            log.write("('Направление(град) = ',F6.1,'   Относит-я вероятность = ',F5.3)", rotation.U[k],
                      rotation.P_ROT[k]);
    }
    rule(log, '-');
}

void beamDetectors(Log &log, const PhantomTask &task, const Estimate &DO_BD) {
    log.line(" (BD) BEAM DETECTOR. РЕАЛЬНЫЙ ДЕТЕКТОР ПУЧКА (ОПОРНЫЙ ДЕТЕКТОР)");
    log.line("(SBD) Расстояние от источника (см) =", float(task.SDD));
    log.line("(PBD) Мощность поглощенной дозы (Гр/с) =", float(task.D_RODET));
    rule(log, '-');
    log.line(" ПРОГРАММНЫЙ ДЕТЕКТОР ПУЧКА (ОПОРНЫЙ ДЕТЕКТОР)");
    log.line(" (Zo) Расстояние от источника (см) =", task.beam.DIST_BD);
    log.line(" (Po) Планируемая мощность поглощенной дозы (Гр/с) =", float(task.D_PROG));
    log.line(perHistory(*task.source, " (Do) Рассчитанная доза на 1 частицу источника (Гр/частицу)"));
    log.write("(A,1P,E10.3,' +- ',E9.2)", perHistory(*task.source, "   Do(Гр/част) = "), DO_BD.value, DO_BD.error);
    rule(log, '-');
}

void focalDose(Log &log, const PhantomTask &task, const PhantomDoses &doses) {
    log.line(" (FD) FOCAL DOSE. ОЧАГОВАЯ ДОЗА");
    log.line(" Координаты FD в системе координат детектора (СКД)");
    log.line("   X (мм) =", task.focus.X);
    log.line("   Y (мм) =", task.focus.Y);
    log.line("   Z (мм) =", task.focus.Z);
    log.line(" Заданная величина FD (Гр) =", float(task.FOCDOSE));
    log.line(perHistory(*task.source, " Рассчитанная доза в т. FD на 1 частицу источника (Гр/частицу)"));
    log.write("(A,1P,E10.3,' +- ',E9.2)", perHistory(*task.source, "   D(Гр/част) = "), doses.D_FD.value,
              doses.D_FD.error);
    if (doses.TFD.value > 0) {
        log.line(" Время облучения до достижения FD (TFD)");
        log.write("('   TFD(c) = ',1P,E10.3,' +- ',E9.2)", doses.TFD.value, doses.TFD.error);
        const std::vector<double> &U = task.rotation.U;
        for (std::size_t k = 0; U.size() > 1 && k < U.size(); ++k) {
            double share = doses.DFOC_U[k].value / doses.D_FD.value;
            log.write("('Направление(град) = ',F6.1,'   Вклад в FD = ',F5.3,'   Вклад в TFD(c) = ',1P,E9.3)", U[k],
                      share, doses.TFDpart(k));
        }
    }
    rule(log, '-');
}

void regionDoses(Log &log, const PhantomSource &source, const PhantomDoses &doses) {
    auto value = [&](const Estimate &e) { log.line("        " + shown(e)); };
    if (!doses.regions.empty()) log.line("==================== ДАННЫЕ В ОБЛАСТЯХ =======================");
    for (std::size_t i = 0; i < doses.regions.size(); ++i) {
        const PhantomDoses::RegionDose &region = doses.regions[i];
        log.line("----- ОБЛАСТЬ № = ", formatted("(I2)", i + 1));
        log.line(perHistory(source, "Величина средней дозы в области [Гр/частицу]:"));
        value(region.DAREA);
        log.line(perHistory(source, "\"Интегральная доза\" (поглощенная энергия) в области [Дж/частицу]:"));
        value(region.IDAREA);
        if (Estimate dose = doses.during(region.DAREA); dose.value > 0) {
            log.line("Величина средней дозы в области за время облучения (TFD) [Гр]:");
            value(dose);
            log.line("\"Интегральная доза\" в области за время облучения (TFD) [Дж]:");
            value(dose * region.AM_AREA);
        }
        rule(log, '-');
    }
}

} // namespace

void reportMedicine(Log &log, const PhantomHistories &run, const Transport &t) {
    const PhantomTask &task = run.task;
    rule(log, '#');
    log.line("                   ДАННЫЕ ДЛЯ МЕДИЦИНСКОГО АНАЛИЗА");
    rule(log, '#');
    logNow(log);
    rule(log, '-');
    if (task.beam.NBD < 1) {
        log.line(" ДАННЫХ ДЛЯ МЕДИЦИНСКОГО АНАЛИЗА НЕТ, т.к. НЕ ЗАДАН ДЕТЕКТОР ПУЧКА");
        rule(log, '#');
        return;
    }
    constexpr const char *kinds[] = {" Первичные частицы ФОТОНЫ", " Первичные частицы ЭЛЕКТРОНЫ",
                                     " Первичные частицы ПОЗИТРОНЫ", " Первичные частицы ПРОТОНЫ"};
    log.line("             ЧИСЛО ИСТОРИЙ = ", t.NIST);
    if (task.source->decays())
        log.line(" Источник - РАДИОНУКЛИД");
    else if (const auto NP = task.source->particles())
        log.line(kinds[*NP]);
    rule(log, '-');
    irradiation(log, task.rotation, task.source->teta());
    beamDetectors(log, task, run.doses.DO_BD);
    if (task.focalCell()) focalDose(log, task, run.doses);
    regionDoses(log, *task.source, run.doses);
    rule(log, '#');
}
