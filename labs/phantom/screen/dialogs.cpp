#include "labs/phantom/screen/dialogs.h"
#include "labs/phantom/screen/menu.h"
#include "platform/dialog.h"
#include "platform/files/reader.h"
#include <algorithm>
#include <span>
#include <functional>

using namespace ui::control;

const std::vector<ui::Template> phantomDialogs = {
    {179,
     " Режим работы   ВМ  -  \"PHANTOM\"",
     {{centred(0, 58,
               "Расчет методом Монте-Карло\n"
               "поглощенной энергии и дозы\n"
               "электронов, позитронов, фотонов и протонов\n"
               "в детекторе или фантоме",
               4)},
      startOrNot()},
     "Arial 11"},
    {183,
     "Выбор файла данных",
     {{text(0, 20, "  Выбери \n файл данных", 2)}, {list(1256, 44, 16)}, {text(1255, 44)}, {button(1, "OK")}},
     "Courier New 12"},
    {185,
     "Число историй выдачи DATA",
     {{text(1257, 32, " Задай число историй для\n выдачи данных на экран\n диапазон: 5000 - 500000", 3)},
      {text(1259, 11, " историй ="), edit(1258, 8)},
      {bar(1260)},
      okCancel()},
     "Courier New 12"},
    {186,
     "Выбор цвета границы области",
     {{text(1261, 24, " Задай номер цвета\n  границы области\n  диапазон: 0-20", 3)},
      {text(1267, 9, "Область"), text(1265, 4)},
      {text(1262, 5, " N ="), edit(1263, 5)},
      {bar(1264)},
      {picture(1266, "region_colours")},
      okCancel()},
     "Courier New 12"},
    {188,
     "Диапазон отображаемой дозы",
     {{text(
          1291, 36,
          " Задай в % MIN и MAX значения\n диапазона дозы, в пределах\n которого ее значения\n отображаются на экране\n"
          " в графическом виде.\n 1%<= MIN <=99%;  4%< MAX <= 100%\n  MIN < MAX",
          7)},
      {text(1292, 6, "MIN ="), edit(1293, 5)},
      {bar(1294)},
      {text(1295, 6, "MAX ="), edit(1296, 5)},
      {bar(1297)},
      okCancel()},
     "Courier New 12"},
};

namespace {

/// A whole number that is typed or chosen on a scroll bar, whose positions are `step` apart.
struct BarNumber {
    int edit, bar, low, high, step;
    int value;
    bool good = true;

    int position() const { return (value - low) / step; }
};

/// The dialog is about these numbers; `allowed` judges them together. Whether the user has taken them.
bool askNumbers(
    ui::Dialog &dialog, std::span<BarNumber> numbers, const std::function<bool()> &allowed = [] { return true; }) {
    auto judge = [&] { dialog.enable(1, std::ranges::all_of(numbers, &BarNumber::good) && allowed()); };
    for (BarNumber &n : numbers) {
        dialog.setText(n.edit, std::to_string(n.value));
        dialog.setPosition(n.bar, n.position(), (n.high - n.low) / n.step);
        dialog.on(n.edit, [&, judge] {
            const std::optional<int> typed = typedNumber<int>(dialog.text(n.edit));
            n.good = typed && *typed >= n.low && *typed <= n.high;
            if (n.good) n.value = *typed, dialog.setPosition(n.bar, n.position());
            judge();
        });
        dialog.on(n.bar, [&, judge] {
            n.value = n.low + dialog.position(n.bar) * n.step, n.good = true;
            dialog.setText(n.edit, std::to_string(n.value));
            judge();
        });
    }
    dialog.enable(1, false); // there is nothing to take over yet
    return dialog.run() == 1;
}

} // namespace

void DLGPHANNAUTORUN(std::int64_t &N_auto) {
    ui::Dialog dialog(185);
    BarNumber number[] = {{1258, 1260, 5000, 500000, 5000, int(N_auto)}};
    if (askNumbers(dialog, number)) N_auto = number[0].value;
}

void DLGPHANCOLAREARUN(int N_AREA, int &colour) {
    ui::Dialog dialog(186);
    dialog.setText(1265, std::to_string(N_AREA));
    BarNumber number[] = {{1263, 1264, 0, 20, 1, colour}};
    if (askNumbers(dialog, number)) colour = number[0].value;
}

void DLGPHANRANGEDRUN(int &MIN_RNGD, int &MAX_RNGD) {
    ui::Dialog dialog(188);
    BarNumber range[] = {{1293, 1294, 1, 99, 1, MIN_RNGD}, {1296, 1297, 5, 100, 1, MAX_RNGD}};
    if (askNumbers(dialog, range, [&] { return range[0].value < range[1].value; }))
        MIN_RNGD = range[0].value, MAX_RNGD = range[1].value;
}
