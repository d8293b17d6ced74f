#include "shell/start_point.h"
#include "platform/dialog.h"
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include "shell/dialogs.h"
#include "shell/numerics/random.h"

using namespace ui::control;

const std::vector<ui::Template> startPointDialogs = {
    {187,
     "Изменение начальной точки ДСЧ",
     {{text(1271, 30, " Задай (если надо) величину\nсмещения начальной точки ДСЧ\n(1 - 1000)", 3)},
      {text(1268, 5, " N ="), edit(1269, 6)},
      {bar(1270)},
      {button(1, "OK"), button(2, "Cancel")}},
     "Courier New 12"},
};

void DLGRANDSEEDRUN(Random &random, Log &log) {
    constexpr int most = 1000;
    int n = 0;
    auto valid = [&] { return n >= 1 && n <= most; };
    ui::Dialog dialog(187);
    dialog.setText(1269, formatted("(I4)", n));
    dialog.setPosition(1270, 1, most);
    dialog.enable(1, false);
    dialog.on(1269, [&] {
        n = readValue<int>(dialog.text(1269)).value_or(0);
        if (valid()) dialog.setPosition(1270, n);
        dialog.enable(1, valid());
    });
    dialog.on(1270, [&] {
        n = dialog.position(1270);
        dialog.setText(1269, formatted("(I4)", n));
        dialog.enable(1, valid());
    });
    if (dialog.run() != 1) return;
    random.N_START += n;
    log.line("========= DLGRANDSEEDWHT ==========");
    log.line("ВНИМАНИЕ! Изменили стартовую точку ДСЧ");
    log.line("Старт RANDD  с n =", random.N_START);
    log.line("===================================");
}
