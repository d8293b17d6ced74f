#include "labs/bremsstrahlung/screen/menu.h"
#include "shell/member.h"

const Member bremsstrahlungMember = {
    .name = "BREMSSTRAHLUNG",
    .dialog = 197,
    .refused = "BREMSSTR_START-Else) Запуск BREMSSTRAHLUNG",
    .started = "*** ЗАПУСКАЕМ BREMSSTRAHLUNG",
    .thread = "BREMSSTR_START) Запуск BREMSSTRAHLUNG",
    .words = "BREMSSTR_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ BREMSSTRAHLUNG",
    .entered = "BREMSSTR_STR) Вошли в BREMSSTR_Str CONST_BREMSSTR= 1",
    .folder = &Paths::bremsstrahlung_path,
    .log = "bremss_res.txt",
    .opened = "*** bremsstr_nam=",
    .closed = "BREMSSTR_STR Нить закрыли) LRUNNING,CONST_BREMSSTR,THREAD_1:",
    .left = "*** В Ы Ш Л И из BREMSSTRAHLUNG",
    .colour = 12,
    .cleared = "BREMSSTR_STR) Чистим окно, удаляем массивы ДСЧ и размещаемые",
    .kept = "BREMSSTR_STR) Окно не чистим для просмотра результатов",
};
