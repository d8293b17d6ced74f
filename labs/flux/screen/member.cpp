#include "labs/flux/screen/menu.h"
#include "shell/member.h"

const Member fluxMember = {
    .name = "FLUX",
    .dialog = 201,
    .refused = "FLUX_START-Else) Запуск FLUX",
    .started = "*** ЗАПУСКАЕМ FLUX",
    .thread = "FLUX_START) Запуск FLUX",
    .words = "FLUX_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ FLUX",
    .entered = "FLUX_STR) Вошли в FLUX_Str CONST_FLUX= 1",
    .folder = &Paths::flux_path,
    .log = "flux_res.txt",
    .closed = "FLUX_STR Нить закрыли) LRUNNING,CONST_FLUX,THREAD_1:",
    .left = "*** В Ы Ш Л И  из  F L U X",
    .colour = 12,
    .cleared = "FLUX_STR) Окно чистим, массивы ДСЧ удаляем",
    .kept = "FLUX_STR) Окно не чистим для просмотра результатов",
};
