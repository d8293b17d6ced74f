#include "shell/start_point.h"
#include "platform/dialog.h"
#include "platform/files/log.h"
#include "platform/files/reader.h"
#include "shell/numerics/random.h"

using namespace ui::control;

static ui::Template numberDialog(int number, const char *caption, const char *question, int width, int ask, int label,
                                 int field, int scroll) {
    return {number,
            caption,
            {{text(ask, 30, question, 3)}, {text(label, 5, " N ="), edit(field, width)}, {bar(scroll)}, okCancel()},
            "Courier New 12"};
}

const std::vector<ui::Template> startPointDialogs = {
    numberDialog(187, "Изменение начальной точки ДСЧ",
                 " Задай (если надо) величину\nсмещения начальной точки ДСЧ\n(1 - 1000)", 6, 1271, 1268, 1269, 1270),
    numberDialog(199, "Изменение числа обращений к  ДСЧ",
                 " Задай (если надо) число\nобращений к ДСЧ\n(200000000 - 10000000000)", 13, 1310, 1312, 1313, 1311),
};

/// Asks a number by field and scroll bar; a step of the bar is one `unit`. None if the user doesn't confirm one between
/// `least` and `most`.
static std::optional<std::int64_t> askNumber(int dialogNumber, int field, int scroll, std::string shown,
                                             std::int64_t unit, std::int64_t least, std::int64_t most) {
    std::int64_t n = 0;
    ui::Dialog dialog(dialogNumber);
    dialog.setText(field, shown);
    dialog.setPosition(scroll, 1, int(most / unit));
    dialog.enable(1, false);
    dialog.on(field, [&] {
        n = typedNumber<std::int64_t>(dialog.text(field)).value_or(0);
        bool valid = n >= least && n <= most;
        if (valid) dialog.setPosition(scroll, int(n / unit));
        dialog.enable(1, valid);
    });
    dialog.on(scroll, [&] {
        n = dialog.position(scroll) * unit;
        dialog.setText(field, formatted(unit == 1 ? Format("(I4)") : Format("(I11)"), n));
        dialog.enable(1, n >= least && n <= most);
    });
    if (dialog.run() != 1) return {};
    return n;
}

void DLGRANDSEEDRUN(Random &random, Log &log) {
    auto n = askNumber(187, 1269, 1270, "   0", 1, 1, 1000);
    if (!n) return;
    random.N_START += int(*n);
    log.line("========= DLGRANDSEEDWHT ==========");
    log.line("ВНИМАНИЕ! Изменили стартовую точку ДСЧ");
    log.line("Старт RANDD  с n =", random.N_START);
    log.line("===================================");
}

std::int64_t DLGRANDRUN(Log &log) {
    constexpr std::int64_t calls = 100000000;
    auto n = askNumber(199, 1313, 1311, "100000000", calls, calls + 1, 100 * calls);
    log.line("=========== DLGRANDWHT ============");
    if (n) {
        log.line("           ВНИМАНИЕ!");
        log.line("Изменили число обращений к ДСЧ =", *n);
    } else
        log.line("Число обращений к ДСЧ =", calls);
    log.line(std::string(35, '='));
    return n.value_or(calls);
}
