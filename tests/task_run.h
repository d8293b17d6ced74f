// Runs of the labs with task files, from the text of a task to its scores.
#pragma once
#include "physics/constants_readers.h"
#include "physics/history.h"
#include "platform/files/codepage.h"
#include "platform/files/reader.h"
#include "tests/scratch.h"
#include <cmath>
#include <fstream>
#include <gtest/gtest.h>

/// The common substances, with their numbers in common.fce.
enum Substance { water = 1, air, lead, iron, aluminium, sodiumIodide = 11, vacuum = 14 };
inline const Matter &common() {
    static LoadedConstants constants;
    static Log log;
    if (!constants.matter) ZRN2_CONST(constants, "install/BARRIER/common.fce", log);
    return *constants.matter;
}

template <class Task, class Histories> struct RunFromText {
    ScratchFolder scratch;
    Random random{1};
    Log log;
    Transport t{common(), random, log};
    std::unique_ptr<Task> task;
    std::unique_ptr<Histories> histories;

    /// `more` is what the lab's task wants behind its reader.
    template <class... More> RunFromText(const std::string &text, double cutoff, const More &...more) {
        t.EEL = t.EPL = t.EGL = cutoff;
        const std::filesystem::path file = scratch.path / "task.txt";
        std::ofstream(file) << to1251(text);
        RecordReader in(file);
        task = std::make_unique<Task>(in, more..., "install/ist_rad.txt", t);
        histories = std::make_unique<Histories>(*task, t);
    }
    const auto &operator()() {
        EXPECT_FALSE(runHistories(*histories, t));
        return histories->scores;
    }
    /// The number behind a text of the report; NAN where there is no such text.
    double reported(const std::string &text) {
        const std::filesystem::path file = scratch.path / "report.txt";
        Log log;
        log.open(file);
        histories->report(t, log);
        log.close();
        RecordReader in(file);
        while (auto line = in.line())
            if (std::size_t at = line->find(text); at != line->npos)
                return readValue<double>(line->substr(at + text.size())).value_or(-1);
        return NAN;
    }
};
