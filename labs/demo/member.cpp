#include "labs/demo/menu.h"
#include "shell/member.h"

const Member demoMember = {
    .name = "DEMO",
    .dialog = 120,
    .refused = "DEMO_START-Else) Запуск DEMO",
    .refusedWords = "ARG_1,THREAD_1,THID_1:",
    .started = "*** ЗАПУСКАЕМ DEMO",
    .thread = "DEMO_START) Запуск DEMO",
    .words = "--- ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ DEMO",
    .entered = "DEMO_STR) Вошли в DEMO_Str",
    .folder = &Paths::demo_path,
    .log = "demo_res.txt",
    .results = true,
    .closed = "DEMO_STR Нить закрыли) LRUNNING,CONST_DEMO,THREAD_1:",
    .left = "*** В Ы Ш Л И ИЗ DEMO",
    .colour = 14,
    .cleared = "DEMO_STR) ВЫШЛИ из DEMO с очисткой окна",
    .kept = "DEMO_STR) ВЫШЛИ из DEMO без очистки окна",
    .streamStatus = " iret=",
};
