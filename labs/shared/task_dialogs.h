// The dialogs with which the task-file labs begin a run.
#pragma once
#include <optional>
#include <string>
#include <vector>

struct Transport;

/// The user picks one of the names that end in the extension ("de2"); nothing when the dialog is closed.
std::optional<std::string> DLGZARNEDATRUN(const std::vector<std::string> &names, const std::string &extension,
                                          int dialog = 172, int list = 1226, int shown = 1225);

/// Dialog 175: the user may raise the cut-offs EEL, EGL and EPL that the constants file gave.
void ZRN2_EMITR(Transport &t);
