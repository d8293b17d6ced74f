// One run of the CONST lab.
#pragma once
#include "labs/constants/view.h"
#include "platform/files/paths.h"
#include "shell/workstation.h"

struct ConstLab {
    Workstation &w;
    ConstView view{w.window};
    bool old = false; // the task comes from a file
    Task task{};
    std::string name{};                // of its files, without extension
    bool report = false, file = false; // NPRZAP_FRC, NPRZAP_FCE: what is written after the calculation

    /// Begin of a log line of the energy (E) and file (F) questions.
    std::string routine(const char *questions) const {
        return std::string(old ? "CONST_OLD_" : "CONST_NEW_") + questions + ")";
    }
    /// name.fdc in FDC, name.frc in FRC, name.fce in FCE; one that is there in any case of letters.
    std::filesystem::path path(const std::string &kind) const {
        const char *folder = kind == "fdc" ? "FDC" : kind == "frc" ? "FRC" : "FCE";
        return onDisk(w.paths.const_path / folder / (name + "." + kind));
    }
};

// The screens, in the order in which they come. A new task is entered, an old one is opened and may be changed.
bool enterSubstances(ConstLab &lab); // false: the user gives up
void CONST_NEW_E(ConstLab &lab);
void CONST_NEW_F(ConstLab &lab);
bool openTask(ConstLab &lab); // false: the user has chosen none
void CONST_OLD_E(ConstLab &lab);
void CONST_OLD_F(ConstLab &lab);
void calculate(ConstLab &lab);

void logSubstance(Log &log, const char *heading, std::size_t number, const Substance &substance);

// Lines of the substance list.
std::string substanceLine(std::size_t number, const Substance &substance);
std::string elementLine(const Element &element);
