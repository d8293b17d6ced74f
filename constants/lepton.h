// Electrons and positrons go through one calculation; their results stand in different columns.
#pragma once
#include "constants/tables.h"

enum class Lepton { electron, positron };
inline constexpr Lepton leptons[] = {Lepton::electron, Lepton::positron};

struct LeptonColumns {
    ElectronQuantity loss, range, opticalWay, radiation, ionLoss, radiativeLoss, totalRange, transport, step,
        collisions, opticalWayElastic, elastic;
};

constexpr LeptonColumns columnsOf(Lepton kind) {
    using enum ElectronQuantity;
    if (kind == Lepton::electron)
        return {.loss = lossElectron,
                .range = rangeElectron,
                .opticalWay = opticalWayElectron,
                .radiation = radiationElectron,
                .ionLoss = ionLossElectron,
                .radiativeLoss = radiativeLossElectron,
                .totalRange = totalRangeElectron,
                .transport = transportElectron,
                .step = stepElectron,
                .collisions = collisionsElectron,
                .opticalWayElastic = opticalWayElasticElectron,
                .elastic = elasticElectron};
    return {.loss = lossPositron,
            .range = rangePositron,
            .opticalWay = opticalWayPositron,
            .radiation = radiationPositron,
            .ionLoss = ionLossPositron,
            .radiativeLoss = radiativeLossPositron,
            .totalRange = totalRangePositron,
            .transport = transportPositron,
            .step = stepPositron,
            .collisions = collisionsPositron,
            .opticalWayElastic = opticalWayElasticPositron,
            .elastic = elasticPositron};
}
