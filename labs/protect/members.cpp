#include "labs/protect/menu.h"
#include "shell/member.h"

static const char *const protectRuns = " ПРОГРАММА \"XRAYS/BREMSS/G/VEMTRA\" УЖЕ ЗАПУЩЕНА. ВЫХОД -> EXIT";

const Member bremssMember = {
    .name = "BREMSS",
    .dialog = 164,
    .refusal = " ПРОГРАММА \"BREMSS/XRAYS/G/VEMTRA\" УЖЕ ЗАПУЩЕНА. ВЫХОД -> EXIT",
    .refused = "BREMS_START-Else) Запуск BREMSS",
    .started = "*** ЗАПУСКАЕМ BREMSS",
    .thread = "BREMSS_START) Запуск BREMSS",
    .words = "BREMSS_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ BREMSS",
    .entered = "BREMSS_STR) Вошли в BREMSS_Str K_PROTECT= 1",
    .folder = &Paths::bremss_path,
    .log = "bremss_res.txt",
    .closed = "BREMSS_STR) Нить закрыли) LRUNNING,CONST_BREMSS,THREAD_1:",
    .left = "BREMSS_STR) ВЫШЛИ из PROTECT BREMSS",
    .after = Member::freshWindow,
};

const Member xraysMember = {
    .name = "XRAYS",
    .dialog = 166,
    .refusal = protectRuns,
    .refused = "XRAYS_START-Else) Запуск XRAYS",
    .thread = "XRAYS_START) Запуск XRAYS",
    .ARG_1 = 2,
    .words = "XRAYS_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ XRAYS",
    .entered = "XRAYS_STR) Вошли в XRAYS_Str K_PROTECT= 1",
    .folder = &Paths::xrays_path,
    .log = "xrays_res.txt",
    .closed = "XRAYS_STR) Нить закрыли) LRUNNING,CONST_XRAYS,THREAD_1:",
    .left = "XRAYS_STR) ВЫШЛИ из PROTECT XRAYS",
    .after = Member::freshWindow,
};

const Member gMember = {
    .name = "G(k;p;u;g)",
    .dialog = 190,
    .refusal = protectRuns,
    .refused = "G()_START-Else) Запуск G()",
    .declined = "*** НЕ ЗАПУСКАЕМ G",
    .entered = "G_STR) Вошли в G_STR K_PROTECT= 1",
    .folder = &Paths::g_path,
    .log = "g_res.txt",
    .closed = "G_STR) Нить закрыли) LRUNNING,CONST_G,THREAD_1:",
    .left = "G_STR) ВЫШЛИ из PROTECT G",
    .after = Member::freshWindow,
};

const Member vemtraMember = {
    .name = "VEMTRA",
    .dialog = 193,
    .awaited = false,
    .refusal = protectRuns,
    .refused = "VEMTRA_START-Else) Запуск VEMTRA",
    .started = "*** ЗАПУСКАЕМ VEMTRA",
    .thread = "VEMTRA_START) Запуск VEMTRA",
    .words = "VEMTRA_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ VEMTRA",
    .entered = "VEMTRA_STR) Вошли в VEMTRA_STR K_PROTECT= 1",
    .left = "*** ВЫШЛИ ИЗ VEMTRA()",
    .after = Member::nothing,
};
