// The calculation of all interaction constants of a task, step by step. Each step reads what earlier steps filled.
#pragma once
#include "constants/parallel.h"
#include "constants/tables.h"
#include "constants/task.h"
#include <filesystem>

class Log;

struct Calculation {
    const Task &task;
    Constants &c; // all zero at the start
    Log &log;
    std::filesystem::path folder; // scoh.tab, spar.tab, strip.tab, esls.tab, dedx_p.tab
    /// Told how far a step is, in the thread that started the calculation; may throw to give it up.
    std::function<void(const char *step, int ready, int of)> progress;
    int threads = 0; // 0: all cores

    /// f(i) for i from 0 to count - 1, in parallel.
    void each(const char *step, int count, const std::function<void(int)> &f) const {
        parallelFor(
            count, threads,
            [&](int ready) {
                if (progress) progress(step, ready, count);
            },
            f);
    }
    /// f(substance, energy), both from 0, in parallel.
    void eachSubstanceAnd(const char *step, int energies, const std::function<void(int, int)> &f) const {
        each(step, int(task.substances.size()) * energies, [&](int i) { f(i / energies, i % energies); });
    }
};

void CPM(Calculation &);      // averages over the elements
void CLDP(Calculation &);     // energy grids, stopping powers, ranges, cross-sections of discrete events
void SKK_DANN(Calculation &); // length of a transport step and the elastic collisions in it
void CS_COS(Calculation &);   // transport integral along the slowing-down path, points of the displacement tables
void CSZR(Calculation &);     // displacement of electrons at the end of a step
void CSZRP(Calculation &);    // the same of positrons
void SIEKL(Calculation &);    // inner-shell ionisation
void FGS(Calculation &);      // Goudsmit-Saunderson angular distributions
void GS(Calculation &);       // photon cross-sections; needs CPM only

/// All steps in their order.
void CALCWR(Calculation &);

/// Writes the substances and limits of the task into the tables, as every step needs them.
void fillTask(const Task &, Constants &);
