#include "constants/calculation.h"
#include "platform/files/log.h"
#include "platform/files/stop.h"

namespace {

constexpr struct {
    const char *name;
    void (*run)(Calculation &);
} steps[] = {{"CPM", CPM},     {"CLDP", CLDP},   {"SKK_DANN", SKK_DANN}, {"CS_COS", CS_COS}, {"CSZR", CSZR},
             {"CSZRP", CSZRP}, {"SIEKL", SIEKL}, {"FGS", FGS},           {"GS", GS}};

} // namespace

void CALCWR(Calculation &calculation) {
    if (auto fault = faultOf(calculation.task); !fault.empty()) throw LabStop(fault);
    fillTask(calculation.task, calculation.c);
    for (auto [name, step] : steps) {
        calculation.log.line("CALCWR) ->" + std::string(name));
        if (calculation.progress) calculation.progress(name, 0, 1);
        step(calculation);
        calculation.log.line("CALCWR) " + std::string(name) + "->");
    }
}
