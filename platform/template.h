// Dialog templates: one table in each lab's dialogs.cpp.
//
//     using namespace ui::control;
//     const std::vector<ui::Template> demoDialogs = {
//         {134, "Точность расчета",
//          {{text(1120, 30, " Задай точность расчета         (0,1 - 15)%", 2)}, // one line here: one row there
//           {text(1122, 13, "Точность, % ="), edit(1121, 6)},                    // id, columns, text
//           {bar(1124)},
//           okCancel()}},
//     };
//
// The program makes them known once, before runProgram: ui::addDialogs(demoDialogs).
#pragma once
#include <string>
#include <vector>

namespace ui {

struct Control {
    enum Kind { Text, Edit, List, Bar, Button, Picture } kind;
    int id; // 0: nobody asks for it
    int columns, lines;
    std::string text = "";
    enum Choice { None, One, Several } choice = One;
    bool centred = false;
};
/// Ways to write a template's controls; `using namespace ui::control` in dialogs.cpp.
namespace control {
Control text(int id, int columns, const std::string &text = "", int lines = 1);
Control centred(int id, int columns, const std::string &text = "", int lines = 1); // a text, too
Control edit(int id, int columns, const std::string &text = "");
Control list(int id, int columns, int lines, Control::Choice choice = Control::One);
Control bar(int id); // scroll bar
Control button(int id, const std::string &text);
Control picture(int id, const std::string &name); // resources/pictures/NAME.png, built into the program
std::vector<Control> okCancel();                  // the row that ends most dialogs: OK is 1, Cancel 2
std::vector<Control> yesNo();                     // that ends a question
std::vector<Control> startOrNot();                // the same around a picture: how a lab asks whether to start
} // namespace control

struct Template {
    int number;
    std::string caption;
    std::vector<std::vector<Control>> rows;
    std::string font = "Courier New 11"; // or Arial, with its size
};
void addDialogs(const std::vector<Template> &templates); // a number that is already taken stops the program

} // namespace ui
