#include "labs/shared/dialogs.h"

using namespace ui::control;

const std::vector<ui::Template> sharedDialogs = {
    {127,
     "The choice of the source spectrum",
     {{list(1077, 24, 4)},
      {centred(1078, 30)},
      {centred(1079, 30, "", 2)},
      {text(1080, 8), edit(1083, 8), list(1082, 9, 8)},
      {centred(1084, 30)},
      {button(1, "OK"), button(2, "Cancel")}}},
    {153,
     "Select the type of angular distribution",
     {{list(1020, 32, 2)},
      {centred(1014, 32)},
      {text(1015, 38, "", 3)},
      {text(1013, 5), edit(1019, 8), text(1016, 5), edit(1017, 8)},
      {centred(1018, 32)},
      {button(1, "OK"), button(2, "Cancel")}}},
    {172,
     "Выбор файла данных",
     {{text(1227, 20, "  Выбери \n файл данных", 2)}, {list(1226, 30, 16)}, {text(1225, 30)}, {button(1, "OK")}},
     "Courier New 12"},
    {175,
     "Определение минимальных энергий частиц",
     {{text(1234, 42,
            " Измени (если надо) минимальные энергии (MeV), до которых будут моделироваться траектории частиц."
            "\nНЕ МЕНЕЕ значений default\n и НЕ БОЛЕЕ энергии источника.",
            5)},
      {text(1235, 42, "Particles   (MeV)     default(MeV)")},
      {text(0, 11, " electrons "), edit(1237, 8), text(1164, 8)},
      {text(0, 11, " photons "), edit(1238, 8), text(1170, 8)},
      {text(0, 11, " protons"), edit(1239, 8), text(1171, 8)},
      {text(1240, 42)},
      {button(1, "OK"), button(2, "Cancel")}},
     "Courier New 12"},
};
