#include "labs/shared/list_choice.h"
#include "platform/files/codepage.h"

ListChoice::ListChoice(ui::Dialog &dialog, Form given, int item)
    : item(item)
    , dialog(dialog)
    , form(std::move(given)) {
    dialog.setItems(form.list, form.items);
    dialog.setText(form.shown, name(item));
    dialog.enable(1, false);
    dialog.on(form.list, [this] {
        int chosen = this->dialog.selected(form.list);
        this->item = name(chosen).empty() ? 0 : chosen;
        this->dialog.setText(form.shown, name(this->item));
        this->dialog.enable(1, this->item > 0);
        if (changed) changed();
    });
}

std::string ListChoice::name(int item) const {
    if (item < 1) return "";
    return form.name ? form.name(item) : trimmed(form.items[std::size_t(item) - 1].substr(4));
}

int chooseOne(int number, const ListChoice::Form &form, int item) {
    ui::Dialog dialog(number);
    ListChoice choice(dialog, form, item);
    return dialog.run() == 1 ? choice.item : item;
}
