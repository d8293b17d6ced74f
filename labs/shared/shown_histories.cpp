#include "labs/shared/shown_histories.h"

void tellOfFullDisk() {
    ui::startThread([] {
        ui::messageBox("На диске нет места. Счёт идёт дальше, а строки результатов ждут в памяти:\r"
                       "они будут записаны, как только место появится. Освободите его до конца счёта.",
                       " ORVANT");
    });
}

std::string lostEnergy(const Transport &t) {
    constexpr double bearable = 0.01;
    const double share = t.sent > 0 ? std::min(t.PESB / t.sent, 1.) : 0;
    return share < bearable ? "" : "Сбои унесли " + std::to_string(int(100 * share + 0.5)) + " % энергии! ";
}
