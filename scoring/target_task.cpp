#include "scoring/target_task.h"

void TargetTask::readZones(CheckedRecords &in, const Matter &matter, const LayerTexts &alongZ,
                           const LayerTexts &rings) {
    readZoneCounts(in, grid);
    readLayers(in, grid.LZ, grid.ZG, alongZ);
    readLayers(in, grid.LR, grid.RG, rings);
    readSubstances(in, grid, matter);
    NBZ_NO = readHiddenSubstance(in);
}

void TargetTask::logScoredPart(Log &log, const std::string &results) const {
    if (NSTR == 0)
        log.line("*** " + results + " вычисляются до Rmax");
    else
        log.line(results + " вычисляются от 0 до R=", radius());
}

void TargetTask::readScoredKinds(CheckedRecords &in) {
    auto flag = [&](int &word, const char *text) { in.log.line(text, word = in.value<int>(text)); };
    flag(NPE, "Признак вычисления дифф-х хар-к электронов NPE =");
    flag(NPG, "Признак вычисления дифф-х хар-к фотонов    NPG =");
    flag(NPOZ, "Признак вычисления дифф-х хар. позитронов NPOZ =");
    flag(NPROT, "Признак вычисления дифф-х хар-к протонов NPROT =");
}

void TargetTask::readSource(CheckedRecords &in, const std::vector<double> &barriers,
                            const std::filesystem::path &radionuclideBase, Transport &t) {
    t.QMIN = options.QGR;
    source = std::make_unique<TaskSource>(in.in, SourceSite{grid, ZRI, barriers}, radionuclideBase, t);
    checkSourceEnergy(in, *source, source->highest(), t);
    in.check(source->outweighs(options.QGR),
             "Считать нечего: вес частиц источника не выше наименьшего, QGR = " + shortNumber(options.QGR));
}
