#pragma once
#include "platform/dialog.h"
#include <functional>
#include <string>
#include <vector>

/// A list of a dialog, from which the user chooses one item. Its name stands in a text beside the list, and OK (1) is
/// on while one is chosen.
class ListChoice {
public:
    struct Form {
        int list, shown; // ids of the list and of that text
        std::vector<std::string> items;
        /// Name of an item (from 1); a heading, or what must not be chosen here, has none.
        /// By default what follows the number: "1 - barrier" is "barrier".
        std::function<std::string(int item)> name = {};
    };

    /// Begins with the name of `item`, which is not a choice yet.
    ListChoice(ui::Dialog &dialog, Form form, int item);

    int item;                      // 0: none that may be chosen
    std::function<void()> changed; // after each choice: what else follows from it in the dialog

private:
    std::string name(int item) const;
    ui::Dialog &dialog;
    Form form;
};

/// A dialog that asks for nothing else. Left without OK, it gives the item back as it was.
int chooseOne(int dialog, const ListChoice::Form &form, int item);
