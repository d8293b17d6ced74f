// Shows the dialogs that several labs share, one for each menu item, and writes what they gave into dialogs_res.txt.
#include "labs/shared/dialogs.h"
#include "labs/shared/source_dialogs.h"
#include "labs/shared/task_dialogs.h"
#include "physics/constants_readers.h"
#include "physics/transport.h"
#include "platform/files/log.h"
#include "platform/program.h"
#include <memory>

int main(int argc, char **argv) {
    Log log;
    BeamSource source;
    ui::addDialogs(sharedDialogs);
    auto spectrum = [&](const SpectrumLab &lab) {
        CHOO_FN_IST(source, lab, "BF", log);
        log.line("spectrum:", source.num_ist_e, source.E0, source.spectrum.density.size());
    };
    auto task = [&] {
        log.line("task:", DLGZARNEDATRUN({"a.de2", "b.txt", "Task.De2",
                                          "shield_of_the_accelerator_hall_variant_17_with_labyrinth.de2"},
                                         "de2")
                              .value_or("none"));
    };
    auto cutoffs = [&] {
        auto constants = std::make_unique<Constants>();
        for (int i = 0; i < gridPoints; ++i) constants->TABE[0][i] = constants->TABP[0][i] = 0.001 + i;
        Matter matter(*constants);
        Random random;
        Transport t(matter, random, log);
        t.EEL = t.EPL = 0.005, t.EGL = 0.002;
        ZRN2_EMITR(t);
        log.line("cutoffs:", t.EEL, t.EGL, t.EPL);
    };
    return ui::runProgram(argc, argv,
                          {{"Dialogs", "BF", [&] { spectrum(spectrumBF); }},
                           {"Dialogs", "ALBEDO", [&] { spectrum(spectrumALBEDO); }},
                           {"Dialogs", "Angles", [&] { CHOO_ANGL(source, log); }},
                           {"Dialogs", "Task", task},
                           {"Dialogs", "Cutoffs", cutoffs}},
                          [&] {
                              log.open("dialogs_res.txt");
                              log.line("ready");
                          });
}
