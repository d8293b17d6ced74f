// A results file as its reader sees it: numbers behind a text, rows of tables.
#pragma once
#include "platform/files/reader.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>
#include <sstream>
#include <string>
#include <vector>

/// Texts that lead to a place, each found behind the one before: {"P H O T O N S", "Ef(z)"}.
struct TextPlace {
    std::vector<std::string> texts;
    TextPlace(const char *text)
        : texts{text} {}
    TextPlace(std::initializer_list<const char *> texts)
        : texts(texts.begin(), texts.end()) {}
};

class ResultsFile {
public:
    using Row = std::vector<double>;

    explicit ResultsFile(const std::filesystem::path &file) {
        RecordReader in(file);
        while (auto line = in.line()) lines.push_back(*line);
    }

    /// The number behind a text, or below it when it ends its line; NAN where there is no such text.
    double number(const TextPlace &place) const {
        const auto [line, at] = find(place);
        if (line >= lines.size()) return NAN;
        const bool below = lines[line].find_first_not_of(' ', at) == std::string::npos && line + 1 < lines.size();
        return readValue<double>(below ? lines[line + 1] : lines[line].substr(at)).value_or(-1);
    }
    /// The first table that begins behind the line of a text.
    std::vector<Row> table(const TextPlace &place) const {
        std::vector<Row> rows;
        for (std::size_t line = find(place).first + 1; line < lines.size(); ++line) {
            Row row = numbers(lines[line]);
            if (row.size() > 1)
                rows.push_back(std::move(row));
            else if (!rows.empty())
                break;
        }
        return rows;
    }
    /// In that table, column n of the row that begins with Z; Z itself is column 0. NAN where there is none.
    double at(const TextPlace &place, double Z, std::size_t column) const {
        for (const Row &row : table(place))
            if (std::abs(row[0] - Z) <= 1e-4 * std::abs(Z) && column < row.size()) return row[column];
        return NAN;
    }

    /// A distribution over all its intervals, each from the bound in its row to the next: column n times size(from,
    /// to).
    template <class Size> double integral(const TextPlace &place, std::size_t column, Size size) const {
        const std::vector<Row> rows = table(place);
        double sum = 0;
        for (std::size_t i = 0; i + 1 < rows.size(); ++i) sum += rows[i].at(column) * size(rows[i][0], rows[i + 1][0]);
        return sum;
    }
    static double width(double from, double to) { return to - from; }
    static double ringArea(double from, double to) { return std::numbers::pi * (to * to - from * from); }
    static double solidAngle(double from, double to) { // degrees to the axis
        constexpr double degree = std::numbers::pi / 180;
        return 2 * std::numbers::pi * (std::cos(from * degree) - std::cos(to * degree));
    }

private:
    /// The line of the last text, and where in it the text ends.
    std::pair<std::size_t, std::size_t> find(const TextPlace &place) const {
        std::size_t line = 0, end = 0;
        for (const std::string &text : place.texts) {
            std::size_t at = std::string::npos;
            for (; line < lines.size(); ++line, end = 0)
                if ((at = lines[line].find(text, end)) != std::string::npos) break;
            end = at + text.size();
        }
        return {line, end};
    }
    /// Of a line that holds nothing else.
    static Row numbers(const std::string &line) {
        std::istringstream words(line);
        Row row;
        for (std::string word; words >> word;) {
            char *end = nullptr;
            row.push_back(std::strtod(word.c_str(), &end));
            if (*end) return {};
        }
        return row;
    }

    std::vector<std::string> lines;
};

/// A curve on the screen holds what this column of a table says, and errors what stands beside it. A table ends with
/// its last interval, or with a row for the last bound.
template <class Curve>
void expectDrawn(const Curve &curve, const std::vector<ResultsFile::Row> &table, std::size_t column) {
    ASSERT_EQ(curve.x.size(), curve.y.size() + curve.bins);
    ASSERT_TRUE(table.size() == curve.x.size() || table.size() == curve.y.size()) << table.size() << " rows";
    auto same = [](double drawn, double told) { EXPECT_NEAR(drawn, told, 0.006 * std::abs(told)) << "of " << told; };
    for (std::size_t i = 0; i < table.size(); ++i) {
        SCOPED_TRACE("row " + std::to_string(i) + ", column " + std::to_string(column));
        same(curve.x[i], table[i][0]);
        if (i < curve.y.size()) same(curve.y[i], table[i].at(column));
        if (i < curve.error.size()) same(curve.error[i], table[i].at(column + 1));
    }
}
