// From Start to the first history of a lab that runs from a task file: the choice of the file, the results file beside
// it, the constants that the task names.
//
//     static constexpr TaskLab lab{.name = "BARRIER", .routine = "ZRN2_BD", .extension = "de2", ...};
//     TaskRun run(w, lab);
//     if (!run.chooseFile()) return;                    // the user has closed the dialog
//     TaskHeader head = readTaskHeader(*run.in, w.log, true);
//     run.loadConstants(head.constants);                // now there is run.t
//     BarrierTask task(*run.in, ..., *run.t);           // the lab reads the rest
#pragma once
#include "labs/shared/task_dialogs.h"
#include "physics/constants_readers.h"
#include "physics/transport.h"
#include "platform/files/reader.h"
#include "shell/workstation.h"

struct TaskLab {
    const char *name, *routine; // as the log and the messages write them
    const char *extension;      // of its task files: "de2"
    std::filesystem::path Paths::*folder;
    const char *noFilesCaption;        // of the message that the folder has none
    int nameColour = 15, nameX, nameY; // of the chosen file in the heading
    int nameRoom = 150;                // pixels
    FileDialog dialog = taskFileDialog;
    const char *results = nullptr; // of tools: extension of the results, which are opened later
};

class TaskRun {
public:
    TaskRun(Workstation &w, const TaskLab &lab)
        : w(w)
        , lab(lab) {}

    /// The user picks one of the folder's task files; from here on the log is the results file. False when there are
    /// none or the dialog was closed: then there is no run, and no file was touched.
    bool chooseFile();
    /// Reads the constants file, a name in the lab's folder, and lets the user raise the cut-offs.
    void loadConstants(const std::string &CONST_FILE);
    /// The log becomes the results file, which takes its name with the first history, or when a tool says keep(). False
    /// when it cannot: that is told, and the log stays.
    bool openResults();
    /// Where the results are, for the user; a full disk may have lost them.
    std::string whereResultsAre() const;

    std::filesystem::path dat_file, RES_FILE;
    std::unique_ptr<RecordReader> in; // of the task file
    LoadedConstants constants;
    std::unique_ptr<Transport> t;

private:
    bool open();

    Workstation &w;
    const TaskLab &lab;
};
