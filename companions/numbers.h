// Numbers as people type and read them: a decimal comma in every answer, comma or point in every entry.
#pragma once
#include <QString>
#include <cmath>
#include <optional>

/// The number in an entry field; an empty field counts as 0, anything but one finite number is none.
inline std::optional<double> readNumber(QString text) {
    text = text.trimmed();
    if (text.isEmpty()) return 0;
    bool understood = false;
    double number = text.replace(',', '.').toDouble(&understood);
    if (!understood || !std::isfinite(number)) return {};
    return number;
}

/// A number written with a point, with the comma instead.
inline QString withComma(QString number) { return number.replace('.', ','); }
