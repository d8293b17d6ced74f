#include "labs/shared/shown_histories.h"

void tellOfFullDisk() {
    ui::startThread([] {
        ui::messageBox("На диске нет места. Счёт идёт дальше, а строки результатов ждут в памяти:\r"
                       "они будут записаны, как только место появится. Освободи его до конца счёта.",
                       " ORVANT");
    });
}
