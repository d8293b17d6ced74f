#include "labs/barrier/screen/menu.h"

using namespace ui::control;

const std::vector<ui::Template> barrierDialogs = {
    {170,
     " Режим работы   ВМ  -  \"BARRIER\"",
     {{centred(0, 58,
               "Расчет методом Монте-Карло\n"
               "интегральных и дифференциальных\n"
               "характеристик электронов, позитронов, фотонов и протонов\n"
               "в барьерной геометрии",
               4)},
      startOrNot()},
     "Arial 11"},
};
