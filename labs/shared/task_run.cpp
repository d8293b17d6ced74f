/*
 * Takes a task-file lab from the choice of a file to a ready Transport. chooseFile() repeats the
 * dialog and open() until a task opens, and leaves the reader in `in` and the paths in dat_file
 * and RES_FILE. loadConstants() comes later, once the caller knows the name of the constants file.
 * Without lab.results the log moves to the results file at once; with it the place is only tried,
 * and openResults() is a separate call.
 */
#include "labs/shared/task_run.h"
#include "platform/files/codepage.h"
#include "platform/files/output.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "scoring/task_file.h"
#include "shell/texts.h"

/// The results stand beside the task: name.de2 gives name.re2.
static std::filesystem::path resultsFile(const std::filesystem::path &dat_file, const char *extension) {
    std::string name = dat_file.filename().string();
    // Both branches count from the end, so the name must end in an extension of three characters;
    // a given extension replaces all three.
    if (extension)
        name.replace(name.size() - 3, 3, extension);
    else
        name[name.size() - 3] = 'r';
    return dat_file.parent_path() / name;
}

/// The names for other programs, 20 characters of each.
static void writeList(const std::filesystem::path &file, const std::vector<std::string> &names) {
    Log list;
    list.replace(file);
    for (std::size_t i = 0; i < std::min<std::size_t>(names.size(), 1000); ++i) list.line(fit(names[i], 20));
    list.close();
}

bool TaskRun::chooseFile() {
    Log &log = w.log;
    const std::string routine = lab.routine;
    const std::filesystem::path folder = w.paths.*lab.folder;
    log.line("->" + routine);
    log.line(routine + ") files_dat= ", (folder / "files_dat").string());
    log.line(routine + ") string=  ", (folder / "*.").string() + lab.extension);
    auto names = filesWithExtension(folder, std::string(".") + lab.extension);
    if (names.empty()) {
        ui::messageBox(std::string("  Don't FILES  *.") + lab.extension + "  in DIR /" + folder.filename().string() +
                           "/! ",
                       lab.noFilesCaption);
        log.line(routine + ") НЕТ файлов данных в", folder.string());
        return false;
    }
    writeList(folder / "files_dat", names);
    log.line(routine + ") заполнили files_dat");
    // A file that does not open brings the dialog back; the loop ends when open() succeeds or the
    // user closes the dialog.
    for (;;) {
        auto name = DLGZARNEDATRUN(names, lab.extension, lab.dialog);
        if (!name) return false;
        dat_file = folder / *name, RES_FILE = resultsFile(dat_file, lab.results);
        log.line(routine + ")Выбран файл данных: ", *name);
        log.line(routine + ") dat_file:", dat_file.string());
        if (open()) break;
    }
    COLTEXTG(lab.nameColour, lab.nameX, lab.nameY, shortened(dat_file.filename().string(), lab.nameRoom));
    if (!lab.results) beginResults(log, lab.name, dat_file);
    return true;
}

static const std::string again = "\r    Repeat choice of file data! \r";

static bool refuseResults(const LabStop &stop) {
    ui::messageBox(" ERROR open file results! " + again + stop.what(), "  Open file results ");
    return false;
}

/// Opens the task and its results file; what cannot be opened is told, and the user may choose again.
bool TaskRun::open() {
    try {
        in = std::make_unique<RecordReader>(dat_file);
    } catch (const LabStop &stop) {
        w.log.line(std::string(lab.routine) + ") ОШИБКА открытия файла: ", dat_file.string());
        ui::messageBox(" ERROR open file data! " + again + stop.what(), "  Open file data ");
        return false;
    }
    if (!lab.results) return openResults();
    try {
        // The unnamed object ends with this statement; what counts here is whether opening
        // RES_FILE throws LabStop.
        OutputFile(RES_FILE, OutputFile::Mode::beside); // earlier results stay until there are new ones
        return true;
    } catch (const LabStop &stop) { return refuseResults(stop); }
}

bool TaskRun::openResults() {
    // Noted before prepare(), because the catch needs the earlier path to go on with the same log.
    const std::filesystem::path before = w.log.path();
    try {
        w.log.prepare(RES_FILE);
        return true;
    } catch (const LabStop &stop) {
        w.log.append(before);
        return refuseResults(stop);
    }
}

std::string TaskRun::whereResultsAre() const {
    if (w.log.sound() && !w.log.written()) return "Историй не было, новых результатов нет";
    constexpr std::size_t room = 68; // characters; of a longer path the end tells more
    std::string file = RES_FILE.string();
    const std::size_t length = characters(file);
    // For a path of 80 characters the part starts at 80 - 68 + 3 = 15; the 3 makes room for the
    // dots.
    if (length > room) file = "..." + part(file, length - room + 3, room);
    return (w.log.sound() ? "Результаты в файле: " : "Результаты НЕ записаны: ") + file;
}

void TaskRun::loadConstants(const std::string &CONST_FILE) {
    MESSAGE(w.window, 12, "Entering the data CONST. Wait!");
    // The order matters: Transport is built from the matter read here, and the cut-offs must be in
    // it before ZRN2_EMITR shows them and takes EGL as its own lower bound.
    Cutoffs cutoffs = ZRN2_CONST(constants, constantsFile(w.paths.*lab.folder, CONST_FILE), w.log);
    t = std::make_unique<Transport>(*constants.matter, w.random, w.log);
    cutoffs.applyTo(*t);
    MESSAGE(w.window, 12, " ");
    ZRN2_EMITR(*t);
}
