/*
 * Runs two dialogs: one turns a list choice into a file name, the other edits the three cut-offs
 * of a Transport. A closed dialog gives no name in the first; in the second the cut-offs change
 * only when run() returns 1, but are logged either way.
 */
#include "labs/shared/task_dialogs.h"
#include "labs/shared/list_choice.h"
#include "labs/shared/number_fields.h"
#include "physics/transport.h"
#include "platform/files/codepage.h"
#include "platform/files/log.h"

std::optional<std::string> DLGZARNEDATRUN(const std::vector<std::string> &names, const std::string &extension,
                                          const FileDialog &dialog) {
    auto task = [&](int item) {
        // Items count from 1, so item 1 is names[0]. Only the name is put in lower case, so the
        // extension must already be.
        const std::string &name = names[std::size_t(item) - 1];
        return lowerCase(name).ends_with(extension) ? name : "";
    };
    int item = chooseOne(dialog.number, {dialog.list, dialog.shown, names, task}, 0);
    return item > 0 ? std::optional(names[std::size_t(item) - 1]) : std::nullopt;
}

namespace {

/// A default of the table: fewer decimals for larger energies.
std::string energyText(double E) {
    // An energy of 0.5 takes F5.3 and gives 0.500.
    std::string text = E < 0.01  ? formatted("(F6.4)", E)
                       : E < 1   ? formatted("(F5.3)", E)
                       : E < 10  ? formatted("(F4.2)", E)
                       : E < 100 ? formatted("(F5.2)", E)
                                 : formatted("(F5.1)", E);
    return text.substr(text.find_first_not_of(' '));
}

} // namespace

void ZRN2_EMITR(Transport &t) {
    const double lowest = t.matter.EMIN, highest = t.matter.EMAX; // of the constants file
    struct {
        int edit, shown;
        double &cutoff;
        // EGL's own present value is its least, while EEL and EPL may go down to EMIN. value is a
        // copy for the dialog to edit.
        double least, value;
    } rows[] = {
        {1237, 1164, t.EEL, lowest, t.EEL}, {1238, 1170, t.EGL, t.EGL, t.EGL}, {1239, 1171, t.EPL, lowest, t.EPL}};

    ui::Dialog dialog(175);
    NumberFields fields(dialog, 1240, " Repeat input !  ");
    for (auto &row : rows) {
        dialog.setText(row.shown, energyText(row.cutoff));
        fields.add(row.edit, row.value, {row.least, highest, "ERROR! < Emin", "   ERROR!  > Emax"}, true);
    }
    if (dialog.run() == 1)
        for (auto &row : rows) row.cutoff = row.value;
    t.log.line("EEL(MeV)=", t.EEL);
    t.log.line("EGL(MeV)=", t.EGL);
    t.log.line("EPL(MeV)=", t.EPL);
    t.log.line(std::string(80, '='));
}
