#include "labs/shared/companion.h"
#include "platform/files/paths.h"
#include "platform/files/stop.h"
#include "platform/program.h"
#include "shell/workstation.h"

void runCompanion(Workstation &w, const char *label, const char *place) {
    std::string program = onDisk(w.paths.orvant_path / place).string();
    w.log.line(label, program);
    if (!ui::startProgramFile(program, true)) throw LabStop("Программа не запускается:\r" + program);
}
