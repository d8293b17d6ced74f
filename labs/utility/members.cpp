#include "labs/utility/menu.h"
#include "shell/member.h"

static const char *const utilityRuns = " ПРОГРАММА ИЗ \"UTILITY\" УЖЕ ЗАПУЩЕНА. ВЫХОД -> EXIT";

const Member kruvelMember = {
    .name = "Kruvel",
    .dialog = 211,
    .awaited = false,
    .refusal = utilityRuns,
    .refused = "Kruvel_START-Else) Запуск Kruvel",
    .started = "*** ЗАПУСКАЕМ Kruvel",
    .thread = "Kruvel_START) Запуск Kruvel",
    .words = "Kruvel_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ Kruvel",
    .entered = "KRUVEL_STR) Вошли в KRUVEL_STR K_UTIL= 1",
    .left = "*** ВЫШЛИ ИЗ Kruvel()",
    .after = Member::nothing,
};

const Member utility1Member = {
    .name = "UTILITY_1",
    .dialog = 194,
    .refusal = utilityRuns,
    .refused = "UTIL1_START-Else) Запуск UTILITY_1",
    .started = "*** ЗАПУСКАЕМ UTIL1",
    .thread = "UTIL1_START) Запуск UTILITY_1",
    .words = "UTIL1_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ UTIL1",
    .entered = "UTIL1_STR) Вошли в UTIL1_STR K_UTIL= 1",
    .folder = &Paths::util1_path,
    .log = "util1_res.txt",
    .closed = "UTIL_MOUSKNRIS) Нить закрыли) LRUNNING,K_UTIL,THREAD_1:",
    .left = "UTIL_MOUSEEVENT) ВЫШЛИ из UTILITY_1",
    .after = Member::freshWindow,
};

const Member histogramMember = {
    .name = "HISTOGRAM",
    .dialog = 204,
    .refusal = utilityRuns,
    .refused = "HIST_START-Else) Запуск HISTOGRAM",
    .thread = "HIST_START) Запуск HISTOGRAM",
    .words = "HIST_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** ВЫХОД ИЗ HISTOGRAM",
    .entered = "HIST_STR) Вошли в HIST_STR K_UTIL= 1",
    .folder = &Paths::hist_path,
    .log = "hist_res",
    .closed = "UTIL_MOUSKNRIS) Нить закрыли) LRUNNING,K_UTIL,THREAD_1:",
    .left = "UTIL_MOUSEEVENT) ВЫШЛИ из HISTOGRAM",
    .after = Member::freshWindow,
};

const Member spectrumMember = {
    .name = "SPECTRUM",
    .dialog = 205,
    .refusal = utilityRuns,
    .refused = "SPECTRUM_START-Else) Запуск SPECTRUM",
    .thread = "SPECTRUM_START) Запуск SPECTRUM",
    .words = "SPECTRUM_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** ВЫХОД ИЗ SPECTRUM",
    .entered = "SPECTRUM_STR) Вошли в SPECTRUM_STR K_UTIL= 1",
    .folder = &Paths::spectr_path,
    .log = "spectr_res",
    .closed = "SPECTRUM Нить закрыли) LRUNNING,CONST_SPECTR,THREAD_1:",
    .left = "*** ВЫШЛИ ИЗ SPECTRUM",
    .after = Member::freshWindow,
};
