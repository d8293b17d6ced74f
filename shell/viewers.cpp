#include "shell/viewers.h"
#include "platform/dialog.h"
#include "platform/files/codepage.h"
#include "platform/files/reader.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/dialogs.h"
#include "shell/workstation.h"
#include <span>

using namespace ui::control;

namespace {

const char *const noHelp = "ERROR OPENING HELP TEXT FILE";
const char *const noData = "ERROR OPENING HELP FILE DATA TEXT FILE";
const char *const noSources = "ERROR OPENING SOURCES HELP TEXT FILE";

struct Row {
    const char *name;
    int dialog;
    const char *caption;
    int list;
    int button; // closes it
    const char *buttonText;
    const char *file; // in the current folder
    int width;        // characters of a line
    const char *trouble = noHelp;
    const char *troubleCaption = "ERROR";
    std::filesystem::path Paths::*path = nullptr; // a file that lies elsewhere
};

// With the program's picture and name above the text.
const Row helps[] = {
    {"ORV_HELP", 117, "Информация о программе \"ВЕЛМОРА\" ( ВМ / Orvant ) ", 1002, 1001, "OK", "orv_help.txt", 72},
    {"DEMO_HELP", 121, "Help for mode Orvant/ВМ - \"DEMO\" ", 1000, 1185, "Exit", "demo_help.txt", 72},
    {"FN_HELP", 126, "Помощь для режима работы ВМ   \"BF\" (ФАКТОРЫ  НАКОПЛЕНИЯ)", 1074, 1183, "OK", "fn_help.txt", 72},
    {"ALB_HELP", 141, "Help for mode Orvant/ВМ -  \"ALBEDO\" ", 1134, 1182, "OK", "alb_help.txt", 72},
    {"CONST_HELP", 155, "Помощь для режима  работы  ВМ   \"CONST\" ", 1180, 1181, "OK", "const_help.txt", 72},
    {"BREMSS_HELP", 165, "Помощь для режим работы  ВМ  \"BREMSS\" ", 1210, 1211, "OK", "prot_bremss_help.txt", 72},
    {"XRAYS_HELP", 167, "Помощь для режима  работы  ВМ  \"XRAYS\" ", 1212, 1213, "OK", "prot_xrays_help.txt", 72},
    {"G_HELP", 191, "Помощь для режима  работы  ВМ  \"G(k;p;u;g)\" ", 1273, 1275, "OK", "prot_g_help.txt", 72},
    {"ZRN2_HELP", 171, "Помощь для режима работы  ВМ   \"BARRIER\"", 1223, 1224, "OK", "zrn2_help.txt", 75},
    {"PHANTOM_HELP", 180, "Помощь для режим работы  ВМ   \"PHANTOM\"", 1249, 1250, "OK", "phantom_help.txt", 75},
    {"BREMSSTR_HELP", 196, "Помощь для режима работы  ВМ   \"BREMSSTRAHLUNG\"", 1305, 1306, "OK", "bremsstr_help.txt",
     75},
    {"FLUX_HELP", 202, "Помощь для режима работы  ВМ   \"FLUX\"", 1324, 1325, "OK", "flux_help.txt", 75},
    {"SPECTRUM_HELP", 206, "Помощь для режима работы программы  ВМ   \"SPECTRUM\"", 1332, 1331, "OK",
     "util_spectr_help.txt", 75},
};

const Row texts[] = {
    {"DEMO_QUEST", 122, "Вопросы  для  проверки знаний по теме \"Взаимодействие ионизирующих излучений с веществом\"",
     1055, 1187, "Exit", "demo_quest.txt", 72, "ERROR OPENING QUEST TEXT FILE"},
    {"DEMO_TASK", 123, "Задания для выполнения в режиме \"ДЕМОНСТРАЦИЯ\"", 1056, 1186, "Exit", "demo_task.txt", 78,
     "ERROR OPENING TASK TEXT FILE"},
    {"FN_QUEST", 136, "Вопросы  для  проверки знаний по теме \"Факторы накопления фотонов\"", 1129, 1192, "OK",
     "fn_quest.txt", 73},
    {"FN_TASK", 137, "Задания для выполнения в режиме \"ФАКТОРЫ НАКОПЛЕНИЯ\"", 1130, 1193, "OK", "fn_task.txt", 78},
    {"ALB_XRAYS", 151, "The table energy characteristic radiation", 1191, 1190, "Exit", "alb_xrays.txt", 80},
    {"ALB_QUEST", 145, "Вопросы  для  проверки знаний по теме \"Альбедо излучений\"", 1153, 1188, "OK", "alb_quest.txt",
     71},
    {"ALB_TASK", 147, "Задания для выполнения в режиме \"АЛЬБЕДО\"", 1157, 1189, "OK", "alb_task.txt", 78},
    {"ZRN2_HELPDATA", 177, "О  структуре  файла  данных  для  \"BARRIER\"", 1245, 1246, "OK", "zrn2_helpdata.txt", 75,
     noData},
    {"ZRN2_SRC_HELP", 176, "Типы источников и ввод данных для них  в  \"BARRIER\" и \"FLUX\"", 1243, 1244, "OK",
     "zrn2_src_help.txt", 75, noSources},
    {"FLUX_SRC_HELP", 176, "", 1243, 1244, "OK", "flux_src_help.txt", 75, noSources}, // in the dialog of ZRN2_SRC_HELP
    {"PHANTOM_HELPDATAF", 181, "О  структуре  файла  данных  для  \"PHANTOM\" ", 1251, 1252, "OK",
     "phantom_helpdataf.txt", 75, "ERROR OPENING HELP FILE DATAF TEXT FILE"},
    {"PHANTOM_HELPDATAW", 184, "О  структуре  файла  данных  для  \"PHANTOM\" ", 1289, 1290, "OK",
     "phantom_helpdataw.txt", 75, "ERROR OPENING HELP FILE DATAW TEXT FILE"},
    {"PHANTOM_SRC_HELP", 182, "Типы источников и ввод данных для них  в  \"PHANTOM\"", 1254, 1253, "OK",
     "phantom_src_help.txt", 75, noSources},
    {"BREMSSTR_HELPDATA", 198, "О  структуре  файла  данных  для  \"BREMSSTRAHLUNG\"", 1299, 1298, "OK",
     "bremsstr_helpdata.txt", 75, noData},
    {"BREMSSTR_SRC_HELP", 200, "Типы источников и ввод данных для них  в  \"BREMSSTRAHLUNG\"", 1322, 1323, "OK",
     "bremsstr_src_help.txt", 75, noSources},
    {"FLUX_HELPDATA", 203, "О  структуре  файла  данных  для  \"F L U X\"", 1327, 1328, "OK", "flux_helpdata.txt", 75,
     noData},
    {"TABLE_ELEM", 160, "  ТАБЛИЦА   ЭЛЕМЕНТОВ", 1198, 1199, "Exit", "", 52, noHelp, "ERROR", &Paths::const_elem},
    {"TABLE_SUBST", 161, "  БАЗА   ВЕЩЕСТВ", 1201, 1200, "Exit", "", 45, noHelp, "Base_Subst", &Paths::base_subst},
};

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
    std::vector<std::string> lines{""};
    try {
        RecordReader file(row.path ? w.paths.*row.path : std::filesystem::path(row.file));
        while (auto line = file.line()) lines.push_back(part(*line, 0, std::size_t(row.width)));
    } catch (const LabStop &) { return ui::messageBox(row.trouble, row.troubleCaption, ui::Icon::Stop); }
    lines.push_back("");
    ui::Dialog dialog(row.dialog);
    dialog.setItems(row.list, lines);
    if (row.name == std::string("ORV_HELP"))
        dialog.run();
    else
        dialog.show();
}

/// Lines that the user can mark, to keep the place in a long text or table.
ui::Control::Choice markable(int dialog) {
    switch (dialog) {
    case 160:
    case 161: return ui::Control::One;
    case 117:
    case 167:
    case 180:
    case 181:
    case 182:
    case 184:
    case 191: return ui::Control::Several;
    default: return ui::Control::None;
    }
}

/// A drawing of what the text speaks of.
const char *drawingOf(const Row &row) {
    switch (row.dialog) {
    case 165:
    case 167: return "shield";
    case 191: return "source_cylinder";
    case 196:
    case 198: return "target";
    default: return nullptr;
    }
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
        rows.push_back({list(row.list, row.width + 2, 30, markable(row.dialog))});
        if (const char *drawing = drawingOf(row)) {
            if (row.dialog != 191) rows.emplace_back(); // that one is high and stands beside its text
            rows.back().push_back(picture(0, drawing));
        }
        rows.push_back({button(row.button, row.buttonText)});
        dialogs.push_back({row.dialog, row.caption, rows, row.dialog == 161 ? "Courier New 12" : "Courier New 11"});
    };
    for (const Row &row : helps)
        add(row, {{centred(1005, 16, "В Е Л М О Р А"), picture(1132, "orvant"), centred(1133, 16, "О Р В А Н Т")}});
    for (const Row &row : texts)
        if (*row.caption) add(row, {});
    for (const PictureRow &row : pictures) dialogs.push_back(row.dialog);
    return dialogs;
}
