#include "labs/protect/menu.h"

using namespace ui::control;

static std::vector<ui::Control> yesNo() { return {button(6, "Yes"), picture(0, "frame"), button(7, "No")}; }

const std::vector<ui::Template> protectDialogs = {
    {164,
     "\"BREMSS\" -  защита от тормозного излучения",
     {{text(0, 46,
            "      Расчет  по  новым  номограммам\n"
            "     защиты   из  бетона,  стали  и  свинца\n"
            "    от тормозного излучения с энергиями\n"
            "  Emax: 0,5 -- 50 МэВ.",
            4)},
      yesNo()},
     "Arial 11"},
    {166,
     "XRAYS  - Защита от рентгеновского излучения",
     {{text(0, 46,
            "      Расчет  по  новым  номограммам\n"
            "     защиты   из  бетона,  стали  и  свинца\n"
            "от рентгеновского излучения для напряжений\n"
            "  Umax: 75 -- 450 кВ.",
            4)},
      yesNo()},
     "Arial 11"},
    {190,
     "G(k;p;u;g)",
     {{text(0, 32, "  Расчет  функции ослабления\nG(k; p; u; g)  и  dH/dt\n цилиндрического источника", 3)}, yesNo()},
     "Arial 11"},
    {168,
     "Выбор типа излучения",
     {{text(1214, 30, "     Выбери тип излучения\n     (первичное, рассеянное),\n для которого считать защиту.", 3)},
      {list(1215, 18, 2)},
      {text(1216, 18)},
      okCancel()},
     "Courier New 12"},
    {192,
     "Геометрии расчета для BREMSS & XRAYS",
     {{picture(1287, "shield_geometries")}, {button(1277, "OK")}},
     "Arial 11"},
};
