#include "labs/shared/number_fields.h"
#include "platform/files/reader.h"
#include <algorithm>
#include <cstdio>

void NumberFields::add(int id, double &value, NumberRange range, bool mayBeEmpty) {
    fields.push_back({id, &value, value, std::move(range), mayBeEmpty});
    dialog.on(id, [this, id] { check(id); });
}

void NumberFields::entered(bool good) {
    dialog.enable(1, good && std::all_of(fields.begin(), fields.end(), [](const Field &f) { return f.good; }));
}

void NumberFields::check(int id) {
    auto field = std::find_if(fields.begin(), fields.end(), [&](const Field &f) { return f.id == id; });
    if (field == fields.end()) return;
    std::string text = dialog.text(id), trouble;
    std::optional<double> number = readValue<double>(text);
    if (field->mayBeEmpty && text.find_first_not_of(' ') == text.npos)
        number = field->initial;
    else if (!number)
        trouble = unreadable;
    else if (*number < field->range.low)
        trouble = field->range.below;
    else if (*number > field->range.high)
        trouble = field->range.above;
    field->good = trouble.empty();
    if (field->good) *field->value = *number;
    dialog.setText(message, trouble);
    entered(true);
}

std::string fieldText(double value, int width) {
    char text[32];
    for (int digits = 6; digits > 0; --digits)
        if (std::snprintf(text, sizeof text, "%.*g", digits, value) <= width) break;
    return text;
}
