#include "orvant/viewers.h"
#include "platform/dialog.h"
#include "platform/files/codepage.h"
#include "platform/files/reader.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/workstation.h"
#include <span>

using namespace ui::control;

namespace {

const char *const noHelp = "ERROR OPENING HELP TEXT FILE";
const char *const noData = "ERROR OPENING HELP FILE DATA TEXT FILE";
const char *const noSources = "ERROR OPENING SOURCES HELP TEXT FILE";
constexpr auto several = ui::Control::Several;

/// What few of the texts have.
struct Extras {
    const char *trouble = noHelp, *troubleCaption = "ERROR"; // when the file is missing
    std::filesystem::path Paths::*path = nullptr;            // of a file that lies elsewhere
    ui::Control::Choice marks = ui::Control::None;           // lines, to keep the place in a long text or table
    const char *drawing = nullptr;                           // of what the text speaks of
    bool beside = false;                                     // it is high and stands beside the text, not below
    const char *font = "Courier New 11";
    bool waits = false; // the command lasts until the text is closed
};

struct Row {
    const char *name;
    int dialog;
    const char *caption;
    int list;
    int button; // closes it
    const char *buttonText;
    const char *file; // in the current folder
    int width;        // characters of a line
    Extras extras{};
};

// clang-format off
// With the program's picture and name above the text.
const Row helps[] = {
    {"ORV_HELP", 117, "Информация о программе \"ВЕЛМОРА\" ( ВМ / Orvant ) ", 1002, 1001, "OK", "orv_help.txt", 72,
     {.marks = several, .waits = true}},
    {"DEMO_HELP", 121, "Help for mode Orvant/ВМ - \"DEMO\" ", 1000, 1185, "Exit", "demo_help.txt", 72},
    {"FN_HELP", 126, "Помощь для режима работы ВМ   \"BF\" (ФАКТОРЫ  НАКОПЛЕНИЯ)", 1074, 1183, "OK", "fn_help.txt", 72},
    {"ALB_HELP", 141, "Help for mode Orvant/ВМ -  \"ALBEDO\" ", 1134, 1182, "OK", "alb_help.txt", 72},
    {"CONST_HELP", 155, "Помощь для режима  работы  ВМ   \"CONST\" ", 1180, 1181, "OK", "const_help.txt", 72},
    {"BREMSS_HELP", 165, "Помощь для режим работы  ВМ  \"BREMSS\" ", 1210, 1211, "OK", "prot_bremss_help.txt", 72,
     {.drawing = "shield"}},
    {"XRAYS_HELP", 167, "Помощь для режима  работы  ВМ  \"XRAYS\" ", 1212, 1213, "OK", "prot_xrays_help.txt", 72,
     {.marks = several, .drawing = "shield"}},
    {"G_HELP", 191, "Помощь для режима  работы  ВМ  \"G(k;p;u;g)\" ", 1273, 1275, "OK", "prot_g_help.txt", 72,
     {.marks = several, .drawing = "source_cylinder", .beside = true}},
    {"ZRN2_HELP", 171, "Помощь для режима работы  ВМ   \"BARRIER\"", 1223, 1224, "OK", "zrn2_help.txt", 75},
    {"PHANTOM_HELP", 180, "Помощь для режим работы  ВМ   \"PHANTOM\"", 1249, 1250, "OK", "phantom_help.txt", 75,
     {.marks = several}},
    {"BREMSSTR_HELP", 196, "Помощь для режима работы  ВМ   \"BREMSSTRAHLUNG\"",
     1305, 1306, "OK", "bremsstr_help.txt", 75, {.drawing = "target"}},
    {"FLUX_HELP", 202, "Помощь для режима работы  ВМ   \"FLUX\"", 1324, 1325, "OK", "flux_help.txt", 75},
    {"SPECTRUM_HELP", 206, "Помощь для режима работы программы  ВМ   \"SPECTRUM\"",
     1332, 1331, "OK", "util_spectr_help.txt", 75},
};

const Row texts[] = {
    {"DEMO_QUEST", 122, "Вопросы  для  проверки знаний по теме \"Взаимодействие ионизирующих излучений с веществом\"",
     1055, 1187, "Exit", "demo_quest.txt", 72, {.trouble = "ERROR OPENING QUEST TEXT FILE"}},
    {"DEMO_TASK", 123, "Задания для выполнения в режиме \"ДЕМОНСТРАЦИЯ\"", 1056, 1186, "Exit", "demo_task.txt", 78,
     {.trouble = "ERROR OPENING TASK TEXT FILE"}},
    {"FN_QUEST", 136, "Вопросы  для  проверки знаний по теме \"Факторы накопления фотонов\"",
     1129, 1192, "OK", "fn_quest.txt", 73},
    {"FN_TASK", 137, "Задания для выполнения в режиме \"ФАКТОРЫ НАКОПЛЕНИЯ\"", 1130, 1193, "OK", "fn_task.txt", 78},
    {"ALB_XRAYS", 151, "The table energy characteristic radiation", 1191, 1190, "Exit", "alb_xrays.txt", 80},
    {"ALB_QUEST", 145, "Вопросы  для  проверки знаний по теме \"Альбедо излучений\"",
     1153, 1188, "OK", "alb_quest.txt", 71},
    {"ALB_TASK", 147, "Задания для выполнения в режиме \"АЛЬБЕДО\"", 1157, 1189, "OK", "alb_task.txt", 78},
    {"ZRN2_HELPDATA", 177, "О  структуре  файла  данных  для  \"BARRIER\"", 1245, 1246, "OK", "zrn2_helpdata.txt", 75,
     {.trouble = noData}},
    {"ZRN2_SRC_HELP", 176, "Типы источников и ввод данных для них  в  \"BARRIER\" и \"FLUX\"",
     1243, 1244, "OK", "zrn2_src_help.txt", 75, {.trouble = noSources}},
    // In the dialog of the row above.
    {"FLUX_SRC_HELP", 176, "", 1243, 1244, "OK", "flux_src_help.txt", 75, {.trouble = noSources}},
    {"PHANTOM_HELPDATAF", 181, "О  структуре  файла  данных  для  \"PHANTOM\" ",
     1251, 1252, "OK", "phantom_helpdataf.txt", 75, {.trouble = "ERROR OPENING HELP FILE DATAF TEXT FILE", .marks = several}},
    {"PHANTOM_HELPDATAW", 184, "О  структуре  файла  данных  для  \"PHANTOM\" ",
     1289, 1290, "OK", "phantom_helpdataw.txt", 75, {.trouble = "ERROR OPENING HELP FILE DATAW TEXT FILE", .marks = several}},
    {"PHANTOM_SRC_HELP", 182, "Типы источников и ввод данных для них  в  \"PHANTOM\"",
     1254, 1253, "OK", "phantom_src_help.txt", 75, {.trouble = noSources, .marks = several}},
    {"BREMSSTR_HELPDATA", 198, "О  структуре  файла  данных  для  \"BREMSSTRAHLUNG\"",
     1299, 1298, "OK", "bremsstr_helpdata.txt", 75, {.trouble = noData, .drawing = "target"}},
    {"BREMSSTR_SRC_HELP", 200, "Типы источников и ввод данных для них  в  \"BREMSSTRAHLUNG\"",
     1322, 1323, "OK", "bremsstr_src_help.txt", 75, {.trouble = noSources}},
    {"FLUX_HELPDATA", 203, "О  структуре  файла  данных  для  \"F L U X\"", 1327, 1328, "OK", "flux_helpdata.txt", 75,
     {.trouble = noData}},
    {"TABLE_ELEM", 160, "  ТАБЛИЦА   ЭЛЕМЕНТОВ", 1198, 1199, "Exit", "", 52,
     {.path = &Paths::const_elem, .marks = ui::Control::One}},
    {"TABLE_SUBST", 161, "  БАЗА   ВЕЩЕСТВ", 1201, 1200, "Exit", "", 45,
     {.troubleCaption = "Base_Subst", .path = &Paths::base_subst, .marks = ui::Control::One, .font = "Courier New 12"}},
};
// clang-format on

struct PictureRow {
    const char *name;
    ui::Template dialog;
};
const PictureRow pictures[] = {
    {"ZRN2_PAL",
     {173,
      "Палитра фиксированных цветов",
      {{picture(1241, "palette")}, {text(1229, 30, "Цвета 200 -- 255  случайные")}, {button(1230, "OK")}},
      "Arial 11"}},
    {"ZRN2_GEOM",
     {174,
      "Схема построения осесимметричной цилиндрической геометрии",
      {{picture(1232, "geometry")}, {button(1233, "OK")}},
      "Arial 11"}},
};

void showText(const Workstation &w, const Row &row) {
    const Extras &extras = row.extras;
    std::vector<std::string> lines{""};
    try {
        RecordReader file(extras.path ? w.paths.*extras.path : std::filesystem::path(row.file));
        while (auto line = file.line()) lines.push_back(part(*line, 0, std::size_t(row.width)));
    } catch (const LabStop &) { return ui::messageBox(extras.trouble, extras.troubleCaption, ui::Icon::Stop); }
    lines.push_back("");
    ui::Dialog dialog(row.dialog);
    dialog.setItems(row.list, lines);
    extras.waits ? void(dialog.run()) : dialog.show();
}

} // namespace

std::function<void()> viewer(const Workstation &w, const std::string &name) {
    for (auto table : {std::span<const Row>(helps), std::span<const Row>(texts)})
        for (const Row &row : table)
            if (row.name == name) return [&] { showText(w, row); };
    for (const PictureRow &row : pictures)
        if (row.name == name) return [&] { ui::Dialog(row.dialog.number).show(); };
    throw std::logic_error("no viewer " + name);
}

std::vector<ui::Template> viewerDialogs() {
    std::vector<ui::Template> dialogs;
    auto add = [&](const Row &row, std::vector<std::vector<ui::Control>> rows) {
        rows.push_back({list(row.list, row.width + 2, 30, row.extras.marks)});
        if (row.extras.drawing) {
            if (!row.extras.beside) rows.emplace_back();
            rows.back().push_back(picture(0, row.extras.drawing));
        }
        rows.push_back({button(row.button, row.buttonText)});
        dialogs.push_back({row.dialog, row.caption, rows, row.extras.font});
    };
    for (const Row &row : helps)
        add(row, {{centred(1005, 16, "В Е Л М О Р А"), picture(1132, "orvant"), centred(1133, 16, "О Р В А Н Т")}});
    for (const Row &row : texts)
        if (*row.caption) add(row, {});
    for (const PictureRow &row : pictures) dialogs.push_back(row.dialog);
    return dialogs;
}
