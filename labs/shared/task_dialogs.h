// The dialogs with which the task-file labs begin a run.
#pragma once
#include <optional>
#include <string>
#include <vector>

struct Transport;

/// A dialog in which a file is chosen: its list, and the field that names the chosen one.
struct FileDialog {
    int number, list, shown;
};
inline constexpr FileDialog taskFileDialog{172, 1226, 1225};

/// The user picks one of the names that end in the extension ("de2"); nothing when the dialog is closed.
std::optional<std::string> DLGZARNEDATRUN(const std::vector<std::string> &names, const std::string &extension,
                                          const FileDialog &dialog = taskFileDialog);

/// Dialog 175: the user may raise the cut-offs EEL, EGL and EPL that the constants file gave.
void ZRN2_EMITR(Transport &t);
