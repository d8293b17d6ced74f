#include "labs/albedo/menu.h"
#include "shell/member.h"

const Member albedoMember = {
    .name = "ALBEDO",
    .dialog = 140,
    .refused = "ALB_START-Else) Запуск ALB",
    .started = "*** ЗАПУСКАЕМ ALBEDO",
    .thread = "ALB_START) Запуск ALB",
    .words = "ALB_START) ARG_1,THREAD_1,THID_1:",
    .declined = "*** НЕ ЗАПУСКАЕМ ALBEDO",
    .entered = "ALB_STR) Вошли в ALB_Str CONST_ALB= 1",
    .folder = &Paths::alb_path,
    .log = "alb_res.txt",
    .results = true,
    .closed = "ALB_STR Нить закрыли) LRUNNING,CONST_ALB,THREAD_1:",
    .left = "*** ВЫХОД ИЗ ALBEDO",
    .colour = 12,
    .cleared = "ALB_STR) ВЫШЛИ из ALBEDO с очисткой окна",
    .kept = "ALB_STR) ВЫШЛИ из ALBEDO без очистки окна",
};
