// Looking up and filling the columns of the charged-particle tables.
#pragma once
#include "constants/tables.h"
#include "shell/numerics/interpolation.h"

/// The value of a column where another, rising one is x; rounding errors beyond its ends are forgiven.
inline double linear(double x, const Column &arguments, const Column &values) {
    return *LINTX(std::clamp(x, arguments[0], arguments[gridPoints - 1]), arguments, values);
}
inline double quadratic(double x, const Column &arguments, const Column &values) {
    return *NKINT(std::clamp(x, arguments[0], arguments[gridPoints - 1]), arguments, values);
}

/// From the value at the first energy and the parts of each interval to the values at all energies.
inline void accumulate(Column &column) {
    for (int i = 1; i < gridPoints; ++i) column[i] += column[i - 1];
}
