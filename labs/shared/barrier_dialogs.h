// The dialogs that set the barrier of the labs BF and ALBEDO.
#pragma once
#include "labs/shared/number_fields.h"
#include <array>

/// Dialog 131: a barrier of one substance or two, LZ. Its name is what panels show.
int chooseBarrierType(int LZ);
std::string barrierTypeName(int LZ);

/// Dialog 128: the substances of the barrier, by their numbers in the constants tables. None is a vacuum; before or
/// behind another one air would be nothing, too. `hidden`: the user does not know the one that is there. False when it
/// is left without OK.
bool chooseSubstances(int LZ, std::array<int, 2> &NV, bool hidden = false);

/// A dialog that asks for one number of each substance.
struct LayerForm {
    int dialog, prompt, message;
    std::array<int, 2> labels, edits;
    const char *unreadable;
    int undo = 0; // a button that takes back what was typed
};
/// `shown` are the values as the fields show them first; `together` checks them together. False when it is left without
/// OK.
bool askLayers(
    const LayerForm &form, const std::string &prompt, std::array<std::string, 2> labels,
    std::array<std::string, 2> shown, std::array<NumberRange, 2> ranges, std::array<double, 2> &values, int LZ,
    std::function<std::string()> together = [] { return ""; });
