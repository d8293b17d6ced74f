#include "labs/barrier/screen/menu.h"
#include "shell/member.h"

const Member barrierMember = {
    .name = "BARRIER",
    .dialog = 170,
    .refused = "ZRN2_START-Else) Запуск ZARNE_2",
    .started = "*** ЗАПУСКАЕМ BARRIER",
    .thread = "ZRN2_START) Запуск BARRIER",
    .words = "ZRN2_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ BARRIER",
    .entered = "ZRN2_STR) Вошли в ZRN2_Str CONST_ZRN2= 1",
    .folder = &Paths::zrn2_path,
    .log = "barrier_res.txt",
    .closed = "ZRN2_STR Нить закрыли) LRUNNING,CONST_ZRN2,THREAD_1:",
    .left = "*** В Ы Ш Л И из BARRIER",
    .colour = 12,
    .cleared = "ZRN2_STR) Окно чистим, массивы ДСЧ удаляем",
    .kept = "ZRN2_STR) Окно не чистим для просмотра результатов",
    .windowGone = "ZRN2_STR) Закрываем файл res_orv.txt",
};
