// Substances and tables of constants for tests.
#pragma once
#include "constants/calculation.h"
#include "constants/elements.h"
#include "platform/files/log.h"
#include <memory>

inline Element element(int Z, double share = 1) { return {double(Z), elementData(Z).A, share}; }
inline const std::vector<Element> water = {element(1, 0.111894), element(8, 0.888106)};

/// A task as a user enters it; elements have their density, compounds 1 g/cm3.
inline Task taskOf(std::vector<std::vector<Element>> substances, double EM = 120) {
    Task task;
    task.EMI = 0.009, task.EM = EM, task.EB = 0.02, task.EBR = 0.01;
    task.EMAGS = std::min(50.0, 0.95 * EM);
    task.EMI_MU = 0.7, task.EMA_MU = std::max(7.0, EM), task.EBPAR_MU = 2.044;
    for (auto &elements : substances) {
        double RO = elements.size() > 1 ? 1 : elementData(int(elements[0].Z)).RO;
        task.substances.push_back({"( x )", RO, elements, 0.025});
    }
    return task;
}

/// The tables after some steps of the calculation.
inline std::unique_ptr<Constants> calculate(const Task &task, std::vector<void (*)(Calculation &)> steps,
                                            std::filesystem::path folder = "install/CONST") {
    auto c = std::make_unique<Constants>();
    Log log;
    Calculation calculation{task, *c, log, folder, {}};
    fillTask(task, *c);
    for (auto step : steps) step(calculation);
    return c;
}
