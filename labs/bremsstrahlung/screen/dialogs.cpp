#include "labs/bremsstrahlung/screen/menu.h"

using namespace ui::control;

const std::vector<ui::Template> bremsstrahlungDialogs = {
    {197,
     " Режим работы   ВМ  -  \"BREMSSTRAHLUNG\"",
     {{centred(0, 58,
               "Расчет методом Монте-Карло\n"
               "интегральных и дифференциальных\n"
               "характеристик тормозного излучения электронов и позитронов\n"
               "в барьерной геометрии",
               4)},
      startOrNot()},
     "Arial 11"},
};
