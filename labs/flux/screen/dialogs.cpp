#include "labs/flux/screen/dialogs.h"
#include "labs/flux/screen/menu.h"
#include "labs/shared/number_fields.h"

using namespace ui::control;

const std::vector<ui::Template> fluxDialogs = {
    {201,
     "Режим работы   ВМ  -  \"FLUX\"",
     {{centred(0, 58,
               "Расчет методом Монте-Карло\n"
               "потоковых\n"
               "интегральных и дифференциальных\n"
               "характеристик электронов, позитронов, фотонов и протонов\n"
               "внутри поглотителя",
               5)},
      startOrNot()},
     "Arial 11"},
    {212,
     "Enter factor of Compton distributions",
     {{centred(1388, 34, "Введи коэффициент увеличения\nкомптоновского распределения\n в диапазоне:", 3)},
      {centred(1389, 34, "Enter factor of increase\nCompton distributions\nin a range:", 3)},
      {centred(1390, 34)},
      {text(1391, 8, "K_comp ="), edit(1392, 8)},
      {centred(1393, 34)},
      okCancel()}},
};

double DLGFLUXCOMPRUN(double Comp_Inc) {
    enum { range = 1390, factor = 1392, message = 1393 };
    constexpr double least = 1, most = 1000;
    ui::Dialog dialog(212);
    dialog.setText(range, "1 - 1000");
    dialog.setText(factor, Comp_Inc < most ? fixedText(Comp_Inc, 1) : "1000.");
    double entered = Comp_Inc;
    NumberFields fields(dialog, message, "Enter again!");
    fields.add(factor, entered, {least, most, "ERROR! Too small!", "ERROR! Too large!"});
    return dialog.run() == 1 ? entered : Comp_Inc;
}
