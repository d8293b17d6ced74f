// An earlier task: chosen from the task data files, read, and shown.
#include "constants/task_file.h"
#include "labs/constants/state.h"
#include "platform/dialog.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/texts.h"

namespace {

bool isTaskFile(const std::string &name) { return name.ends_with("fdc") || name.ends_with("FDC"); }

/// Name of the chosen file; empty when the user closes the dialog.
std::string chooseFile(const std::vector<std::string> &names) {
    constexpr int list = 1196, picked = 1197, ok = 1;
    ui::Dialog dialog(159);
    dialog.setItems(list, names);
    dialog.enable(ok, false);
    dialog.on(list, [&] {
        bool usable = isTaskFile(dialog.text(list));
        dialog.setText(picked, usable ? dialog.text(list) : "");
        dialog.enable(ok, usable);
    });
    return dialog.run() == ok ? dialog.text(list) : "";
}

} // namespace

bool openTask(ConstLab &lab) {
    auto folder = lab.w.paths.const_path / "FDC";
    for (;;) {
        auto file = folder / chooseFile(filesWithExtension(folder, ".fdc"));
        if (!file.has_filename()) return false;
        COLTEXTG(15, 220, lab.w.window.ngyt, file.filename().string());
        lab.w.log.line("CONST_OLD) Выбран файл: ", file.filename().string());
        lab.w.log.line("CONST_OLD) fdc_file=  ", file.string());
        lab.name = file.stem().string();
        if (std::filesystem::is_regular_file(file)) {
            lab.task = readTask(file);
            for (auto &s : lab.task.substances)
                if (auto fault = faultOf(s); !fault.empty()) throw LabStop(fault);
            break;
        }
        ui::messageBox(" ERROR open file \r    Repeat choice file ", "  fdc_file ");
        lab.w.log.line("CONST_OLD) ОШИБКА открытия fdc_file= ", file.string());
    }
    for (std::size_t i = 0; i < lab.task.substances.size(); ++i) {
        auto &s = lab.task.substances[i];
        bool element = s.elements.size() == 1;
        logSubstance(lab.w.log, element ? "CONST_OLD)---- Простое вещество" : "CONST_OLD)---- Сложное вещество", i + 1,
                     s);
        lab.view.add(substanceLine(i + 1, s));
        if (!element)
            for (auto &element : s.elements) lab.view.add(elementLine(element), true);
    }
    lab.view.energyLabels();
    for (int field = 1; field <= 9; ++field) lab.view.CONST_WRT(lab.task, field);
    return true;
}
