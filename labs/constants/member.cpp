#include "labs/constants/menu.h"
#include "shell/member.h"

const Member constMember = {
    .name = "CONST",
    .dialog = 156,
    .awaited = false,
    .running = " РЕЖИМ \"CONST\" УЖЕ ЗАПУЩЕН. ДОЖДИСЬ ОКОНЧАНИЯ РАБОТЫ",
    .refused = "CONST_START-Else) Запуск CONST",
    .started = "*** ЗАПУСКАЕМ CONST",
    .thread = "CONST_START) Запуск CONST",
    .words = "CONST_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ CONST",
    .entered = "CONST_STR) Вошли в CONST_Str CONST_CONST= 1",
    .folder = &Paths::const_path,
    .log = "const_res.txt",
    .closed = "CONST_STR) Нить закрыли. LRUNNING,CONST_CONST,THREAD_1:",
    .left = "*** ВЫХОД ИЗ CONST",
    .colour = 14,
    .question = "Erase Window?     Y / N ?",
    .questionX = 350,
};
