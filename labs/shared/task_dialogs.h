// The dialogs with which the task-file labs begin a run.
#pragma once
#include <optional>
#include <string>
#include <vector>

struct Transport;

/// Dialog 172: the user picks one of the names that end in the extension ("de2"); nothing when the dialog is closed.
std::optional<std::string> DLGZARNEDATRUN(const std::vector<std::string> &names, const std::string &extension);

/// Dialog 175: the user may raise the cut-offs EEL, EGL and EPL that the constants file gave.
void ZRN2_EMITR(Transport &t);
