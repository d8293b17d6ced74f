#include "shell/counter.h"
#include "platform/files/records.h"
#include "platform/graphics.h"
#include "shell/texts.h"

static constexpr DisplaySchedule::Pace paces[] = {
    {10, 10},         {100, 20},         {200, 50},         {500, 100},         {1000, 200},     {2000, 500},
    {5000, 1000},     {10000, 2000},     {20000, 5000},     {50000, 10000},     {100000, 20000}, {200000, 50000},
    {500000, 100000}, {2000000, 200000}, {5000000, 500000}, {10000000, 1000000}};
const std::span<const DisplaySchedule::Pace> DisplaySchedule::standard = ::paces;

static void value(const LabWindow &window, int colour, int x, int y, const Box &field, const std::string &text) {
    ui::setColourRgb(window.BK_RGB);
    ui::rectangle(true, field.x, field.y, field.x + field.width, field.y + field.height);
    COLTEXTG(colour, x, y, text);
}

void HistoryCounter::ZRN2_WNIST(const LabWindow &window, std::int64_t NIST) {
    ui::Batch together;
    int y = window.ngyt + 3;
    std::string count = NIST < 100         ? formatted("(I2)", NIST)
                        : NIST < 10000     ? formatted("(I4)", NIST)
                        : NIST < 1000000   ? formatted("(I6)", NIST)
                        : NIST < 100000000 ? formatted("(I8)", NIST)
                                           : formatted("(I10)", NIST);
    value(window, 12, 110, y, {110, y, 90, 20}, count);

    y = 2 * window.ngyt + 2;
    auto elapsed = std::chrono::steady_clock::now() - start;
    std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(elapsed).count(), minutes = seconds / 60;
    value(window, 9, 100, y, {100, y, 25, 18}, formatted("(I2)", seconds % 60));
    if (minutes != minutesShown) value(window, 9, 35, y, {35, y, 40, 18}, formatted("(I3)", minutes));
    minutesShown = minutes;
    schedule.advance();
}
