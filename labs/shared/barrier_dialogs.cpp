#include "labs/shared/barrier_dialogs.h"
#include "labs/shared/list_choice.h"
#include "labs/shared/substances.h"

static const std::vector<std::string> types = {"1 - homogeneous ", "2 - 2 substances"};

int chooseBarrierType(int LZ) { return chooseOne(131, {1106, 1107, types}, LZ); }

std::string barrierTypeName(int LZ) { return types[std::size_t(LZ) - 1].substr(4); }

bool chooseSubstances(int LZ, std::array<int, 2> &NV, bool hidden) {
    enum { prompt = 1085, list = 1086, again = 1008 };
    constexpr int names[] = {1087, 1088}, labels[] = {1089, 1090};
    constexpr int headings = 2; // items above the first substance
    const std::string question = LZ == 1 ? "Choose a barrier substance\n(except vacuum)" : "",
                      first = "Choose substance of the 1st layer\n(except vacuum and air)\nError -> Again",
                      second = "Choose substance of the 2st layer\n(except vacuum and air)\nError -> Again";
    ui::Dialog dialog(128);
    std::array<int, 2> chosen = NV;
    int count = 0; // chosen so far
    auto ask = [&] {
        dialog.setText(prompt, LZ == 1 ? question : count == 0 ? first : second);
        dialog.select(list, 0); // so that the same one can be chosen again
    };

    dialog.setItems(list, substanceItems);
    ask();
    for (int s = 0; s < LZ; ++s) dialog.setText(names[s], hidden ? hiddenSubstance : substanceName(NV[std::size_t(s)]));
    if (LZ == 2) dialog.setText(labels[0], "1st layer:"), dialog.setText(labels[1], "2st layer:");
    dialog.enable(1, false), dialog.enable(again, false);
    dialog.on(list, [&] {
        int NB = dialog.selected(list) - headings;
        if (NB < 1 || NB == vacuumNB || (LZ == 2 && (NB == airNB || count == LZ))) return;
        if (LZ == 1) count = 0; // the last one counts
        chosen[std::size_t(count)] = NB;
        dialog.setText(names[count], substanceName(NB));
        ++count;
        if (count < LZ) ask();
        dialog.enable(1, count == LZ), dialog.enable(again, true);
    });
    dialog.on(again, [&] {
        chosen = NV, count = 0;
        ask();
        for (int s = 0; s < LZ; ++s) dialog.setText(names[s], "");
        dialog.enable(1, false), dialog.enable(again, false);
    });
    if (dialog.run() != 1) return false;
    NV = chosen;
    return true;
}

bool askLayers(const LayerForm &form, const std::string &prompt, std::array<std::string, 2> labels,
               std::array<std::string, 2> shown, std::array<NumberRange, 2> ranges, std::array<double, 2> &values,
               int LZ, std::function<std::string()> together) {
    ui::Dialog dialog(form.dialog);
    dialog.setText(form.prompt, prompt);
    NumberFields fields(dialog, form.message, form.unreadable);
    for (std::size_t s = 0; s < 2; ++s) {
        if (int(s) >= LZ) {
            dialog.enable(form.edits[s], false);
            continue;
        }
        dialog.setText(form.labels[s], labels[s]);
        dialog.setText(form.edits[s], shown[s]);
        fields.add(form.edits[s], values[s], ranges[s]);
    }
    if (form.undo) fields.undoWith(form.undo);
    if (LZ == 2) fields.require(std::move(together));
    return dialog.run() == 1;
}
