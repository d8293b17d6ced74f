// Physical tables that carry their arguments in the first row and the first column.
#pragma once
#include <cstddef>

/// Bilinear interpolation at x (first column) and y (first row). Outside the table the value at its edge holds.
template <std::size_t rows, std::size_t columns>
double lookUp(const double (&table)[rows][columns], double x, double y) {
    std::size_t i = 1, j = 1;
    while (i + 2 < rows && x > table[i + 1][0]) ++i;
    while (j + 2 < columns && y > table[0][j + 1]) ++j;
    auto share = [](double v, double low, double high) {
        return v <= low ? 0 : v >= high ? 1 : (v - low) / (high - low);
    };
    double p = share(x, table[i][0], table[i + 1][0]), q = share(y, table[0][j], table[0][j + 1]);
    auto along = [&](std::size_t k) { return table[k][j] + q * (table[k][j + 1] - table[k][j]); };
    return along(i) + p * (along(i + 1) - along(i));
}
