#include "labs/demo/cylinder.h"
#include "labs/demo/panel.h"
#include "labs/demo/state.h"
#include "labs/shared/substances.h"
#include "physics/auxiliary.h"
#include "physics/lookup.h"
#include "physics/photon_coefficients.h"
#include "platform/program.h"
#include "shell/texts.h"

/// Photons: their coefficient, cm2/g. Electrons: a way to the next hard collision, g/cm2.
static void tellOfCollisions(Demo &lab) {
    const BeamSource &source = lab.task.source;
    const Medium &medium = (*lab.constants.matter)[lab.task.num_sbs()];
    if (source.NP0 == Particle::photon)
        lab.w.log.line("PROBEGI)SBG-> E,NV,ST:", source.E0, medium.NB, SBG(source.E0, medium).ST);
    if (source.NP0 == Particle::electron)
        lab.w.log.line("PROBEGI) S=", RPR(*lab.constants.matter, source.NP0, source.E0, medium.NB, lab.w.random).S);
}

void DEMO_PROBEGI(Demo &lab) {
    constexpr double aspect = 1.333; // of length and radius
    static constexpr const char *headings[] = {"========DEMO_PROBEGI) фотоны", "=======DEMO_PROBEGI) электроны",
                                               "============DEMO_PROBEGI) позитроны",
                                               "=============DEMO_PROBEGI) протоны"};
    DemoTask &task = lab.task;
    Log &log = lab.w.log;
    auto NP0 = std::size_t(task.source.NP0);
    double DZ = 200;
    if (task.num_sbs() == vacuumNB) {
        task.PROBEG.fill(DZ);
        log.line("=============DEMO_PROBEGI) вакуум");
    } else {
        log.line(headings[NP0]);
        if (NP0 < 2) log.line("E,NP,NV:", task.source.E0, NP0, task.num_sbs());
        tellOfCollisions(lab);
        DZ = task.PROBEG[NP0] = wayOf(*lab.constants.matter, task.source.NP0, task.source.E0, task.num_sbs());
        log.line(NP0 == 0 ? "---своб. пробег(см)=" : "---пробег(см)=", DZ);
        if (NP0 == Particle::photon) DZ *= 4;
    }
    log.line("---DZ(см)=", DZ);
    log.line("---DR(см)=", DZ / aspect);
    log.line(std::string(29, '='));
    DEMO_WRT(lab, Shown::way);
    bool first = task.DZ() == 0;
    resize(lab, DZ, DZ / aspect);
    if (!first) return;
    log.line("=================PROBEGI):");
    log.line("Начальный размер поглотителя");
    log.line("ZG(2)=", task.DZ());
    log.line("RG(2)=", task.DR());
    log.line("xmitr,xmatr:", 0.0, task.DZ());
    log.line("ymitr,ymatr:", -task.DR(), task.DR());
    log.line(std::string(29, '='));
}

void resize(Demo &lab, double DZ, double DR) {
    DemoTask &task = lab.task;
    BeamSource &source = task.source;
    bool moves =
        task.DZ() > 0 && (source.X0 != 0 || source.Y0 != 0 || source.Z0 != 0) && (DZ != task.DZ() || DR != task.DR());
    if (moves) {
        source.X0 *= DR / task.DR(), source.Y0 *= DR / task.DR();
        source.Z0 *= DZ / task.DZ();
    }
    task.grid.ZG[2] = DZ, task.grid.RG[2] = DR;
    if (!moves) return;
    std::string point = formatted("(1P,E9.2,';',E9.2,';',E9.2)", source.X0, source.Y0, source.Z0);
    lab.w.log.line("Начальная точка сдвинута вместе с размером поглотителя");
    lab.w.log.line("Xo,Yo,Zo(см):", source.X0, source.Y0, source.Z0);
    MESSAGE(lab.w.window, 14, "Начальная точка сдвинута: Xo; Yo; Zo (см) =" + point);
    ui::sleepMs(2000);
}
