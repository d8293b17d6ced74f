// The detector of a FLUX task in the report, and the file of its response function.
#include "labs/flux/report.h"
#include "scoring/report.h"

using S = FluxScores;

/// FLUX_RESFUN, mode 2: the counts by channel, as they are and as the detector shows them.
static void writeResponse(const FluxHistories &run, bool last) {
    if (run.responseFile.empty()) return;
    const ResponseTask &detector = run.task.response;
    const FluxScores &scores = run.scores;
    const std::vector<double> RESF_1 = scores.RESF_1(), RESF_2 = ZRN5_SIGD(detector, RESF_1);
    Log file;
    file.prepare(run.responseFile);
    file.line("Значения R e s p o n c e  F u n c t i o n (Функции отклика)");
    file.line(std::string(77, '.'));
    file.line("RF_C- расчетный спектр поглощенной энергии, INT(RF_C)- интеграл от него");
    file.line("RF_D- функции отклика детектора, INT(RF_D)- интеграл от нее");
    file.line(std::string(77, '.'));
    file.line(" Nкан     E (кэВ)        RF_C        INT(RF_C)       RF_D        INT(RF_D)");
    file.line(std::string(77, '-'));
    double counts = 0, shown = 0;
    for (int k = 1; k <= detector.NKAN_RF; ++k) {
        const double one = RESF_1[std::size_t(k) - 1], smeared = RESF_2[std::size_t(k) - 1];
        file.write("(I4,2X,5(1PE13.4,1X))", k, detector.lower(k), one, counts += one, smeared, shown += smeared);
    }
    file.write("(I4,2X,5(1PE13.4,1X))", detector.NKAN_RF + 1, detector.EMAXKAN_RF());
    const std::string dashes(48, '-');
    const double WNS = scores.sum(S::WNS);
    file.line(dashes);
    file.line(" Число историй/распадов =", scores.histories);
    file.line(" Число испущенных частиц =", float(WNS));
    file.line(" Зарегистрировано вкладов =", float(counts));
    file.line(" Эффективность регистрации =", float(WNS > 0 ? counts / WNS : 0));
    file.line(dashes);
    file.keep();
    if (last && !file.sound()) run.askForRoom();
    file.close();
}

void reportResponse(FluxHistories &run, Log &log, bool last) {
    const FluxScores &scores = run.scores;
    const double WNS = scores.sum(S::WNS), perParticle = WNS > 0 ? 1 / WNS : 0;
    const double energy = scores.detected().value * scores.norm(); // with the start weight, as that of the zones
    log.line("%%%%%%%%%% Вычисляется R e s p o n c e  F u n c t i o n");
    log.line(" Число историй\\распадов =", scores.histories);
    log.line(" Число испущенных частиц =", float(WNS));
    log.line(" Число зарегистрированных вкладов в RF (dE>0) =", float(scores.NREG_RF()));
    log.line(" Эффективность регистрации =", float(scores.NREG_RF() * perParticle));
    log.line("Энергия(МэВ), погл. в дет. на 1 историю\\распад =",
             float(energy / std::max(1., double(scores.histories))));
    log.line("Энергия(МэВ), погл. в дет. на 1 частицу =", float(energy * perParticle / run.task.source->Q0()));
    run.trouble.clear();
    try {
        writeResponse(run, last);
        log.line("           Файл  R e s p o n c e  F u n c t i o n  записан.");
    } catch (const LabStop &stop) { // the run goes on; its window tells it at the end
        run.trouble = stop.what();
        log.line("           Файл  R e s p o n c e  F u n c t i o n  НЕ записан:", run.trouble);
    }
    log.line(std::string(78, '%'));
}
