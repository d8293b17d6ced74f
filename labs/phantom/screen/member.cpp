#include "labs/phantom/screen/menu.h"
#include "shell/member.h"

const Member phantomMember = {
    .name = "PHANTOM",
    .dialog = 179,
    .refused = "PHANTOM_START-Else) Запуск PHANTOM",
    .started = "*** ЗАПУСКАЕМ PHANTOM",
    .thread = "PHANTOM_START) Нить THREAD_1 для PHANTOM создана",
    .words = "PHANTOM_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ PHANTOM",
    .entered = "PHANTOM_STR)Вошли в PHANTOM_Str CONST_PHANTOM= 1",
    .folder = &Paths::phantom_path,
    .log = "phantom_res.txt",
    .closed = "PHANTOM_STR Нить закрыли) LRUNNING,CONST_PHANTOM,THREAD_1:",
    .left = "*** В Ы Ш Л И из PHANTOM",
    .colour = 12,
    .question = "To clear a window?      Y / N ?",
    .cleared = "PHANTOM_STR) ВЫШЛИ из PHANTOM",
};
