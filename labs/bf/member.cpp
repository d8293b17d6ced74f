#include "labs/bf/menu.h"
#include "shell/member.h"

const Member bfMember = {
    .name = "BF",
    .dialog = 125,
    .runsOn = true,
    .refused = "FN_START-Else) Запуск BF",
    .started = "*** ЗАПУСКАЕМ ФН",
    .thread = "FN_START) Запуск FN",
    .words = "FN_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ ФН",
    .entered = "FN_STR) Вошли в FN_Str CONST_FN= 1",
    .folder = &Paths::fn_path,
    .log = "fn_res.txt",
    .results = true,
    .closed = "FN_STR Нить закрыли) LRUNNING,CONST_FN,THREAD_1:",
    .left = "*** В Ы Ш Л И из ФН",
    .colour = 15,
    .cleared = "FN_STR) ВЫШЛИ из ФН с очисткой окна",
    .kept = "FN_STR) ВЫШЛИ из ФН без очистки окна",
};
